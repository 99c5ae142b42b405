/** An employee as the service sends it; the form's fields say what else it holds. A list gives fewer of them. */
export type Employee = {
  employeeId: string;
  /** The user that the employee signs in as. */
  userId?: string | null;
  firstName?: string | null;
  lastName?: string | null;
  personnelNumber?: string | null;
  nationalCode?: string | null;
  phoneNumber?: string | null;
  jobStatusDesc?: string | null;
  [field: string]: unknown;
};

export type EmployeePage = { rows: Employee[]; totalCount: number };

/** A row of what is kept about an employee: its kind says which fields it has. */
export type SubRecord = Record<string, unknown>;

/** What a person's national code leads to in the accounts of the business. */
export type DetailAccount = {
  firstName?: string | null;
  lastName?: string | null;
  detailCode?: string | number | null;
  mobileNumber?: string | null;
};
