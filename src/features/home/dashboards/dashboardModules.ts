/** The only ways to the dashboards: each comes in a script of its own. */
export const importSalesDashboard = () => import('./SalesDashboard');
export const importExecutiveDashboard = () => import('./ExecutiveDashboard');
export const importAccountantDashboard = () => import('./AccountantDashboard');
export const importWarehouseDashboard = () => import('./WarehouseDashboard');
