/**
 * Loads the real dashboard modules with jest.requireActual when called, bypassing any mock of
 * them, while the async functions still give callers a promise to await.
 */
export const importSalesDashboard = async () =>
  jest.requireActual<typeof import('../SalesDashboard')>('../SalesDashboard');
export const importExecutiveDashboard = async () =>
  jest.requireActual<typeof import('../ExecutiveDashboard')>('../ExecutiveDashboard');
export const importAccountantDashboard = async () =>
  jest.requireActual<typeof import('../AccountantDashboard')>('../AccountantDashboard');
export const importWarehouseDashboard = async () =>
  jest.requireActual<typeof import('../WarehouseDashboard')>('../WarehouseDashboard');
