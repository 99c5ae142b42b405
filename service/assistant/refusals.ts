/** The assistant refuses without the envelope of the other services. */
export const refuse = (
  status: number,
  message: string,
  more: object = {},
  headers: Record<string, string> = {},
) => Response.json({ message, ...more }, { status, headers });

export const notFound = () => refuse(404, 'یافت نشد.');
