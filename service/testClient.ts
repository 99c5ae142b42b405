import { PASSWORD } from './accounts';
import { createService } from './app';

export type Reply<T> = { status: number; success: boolean; data: T; description: string | undefined };

/**
 * Asks a service as the app does. Paths are relative to the API (`sal/order`), or start with a slash
 * (`/control/state`). A form goes as one, any other body as JSON.
 */
export function createTestClient(service = createService({ control: true })) {
  const withToken = (token?: string) => {
    async function call<T = never>(method: string, path: string, body?: object): Promise<Reply<T>> {
      const response = await service.request(path.startsWith('/') ? path : `/erp/api/${path}`, {
        method,
        headers: token ? { authorization: `Bearer ${token}` } : {},
        body: body instanceof FormData ? body : body && JSON.stringify(body),
      });
      const { success, data, message } = (await response.json()) as {
        success: boolean;
        data: T;
        message?: { description: string } | null;
      };
      return { status: response.status, success, data, description: message?.description };
    }
    return call;
  };
  /** Signs in to the first of several businesses. */
  async function tokenOf(mobileNumber: string, password = PASSWORD): Promise<string | undefined> {
    const login = async (place?: object) =>
      (
        await withToken()<{ token: string } | object[]>('POST', 'sec/login', {
          mobileNumber,
          password,
          ...place,
        })
      ).data;
    const reply = await login();
    const session = Array.isArray(reply) ? await login(reply[0]) : reply;
    return 'token' in session ? session.token : undefined;
  }
  return {
    service,
    withToken,
    call: withToken(),
    tokenOf,
    /** Gives the `call` of one who has signed in. */
    signIn: async (...who: Parameters<typeof tokenOf>) => withToken(await tokenOf(...who)),
  };
}

export type Call = ReturnType<ReturnType<typeof createTestClient>['withToken']>;
