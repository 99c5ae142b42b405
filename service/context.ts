import type { Hono } from 'hono';
import type { ServiceArea } from '../src/core/config';
import type { Fixture } from '../src/fixtures/register';
import type { Business } from './accounts';
import type { ServiceEnv } from './requests';
import type { State } from './state';

/** What an area is made with; `areas.ts` says how. */
export type ServiceContext = {
  /** People, sessions, codes and devices. */
  state: State;
  /** How many items a store offers at most; all, unless it is given. */
  storeSize?: number;
  /** The routes of one service, relative to its root. */
  area: (name: ServiceArea) => Hono<ServiceEnv>;
  /**
   * The state that `create` makes: one for the whole service, whichever areas ask for it, and a new one after a
   * reset.
   */
  use: <T>(create: (context: ServiceContext) => T) => T;
  /**
   * Answers with the fixtures whatever no route answers. Each business gets a list of its own from `make`, which
   * must hold the same paths for all. Gives the list that answers a business.
   */
  serveFixtures: (
    make: (business: Business) => readonly Fixture[],
  ) => (business: Business) => readonly Fixture[];
  /** Endpoints for developers and tests, under /control/. */
  control: Hono<ServiceEnv>;
  /** The whole server, for what lies outside the API. */
  app: Hono<ServiceEnv>;
};

export type Area = (context: ServiceContext) => void;
