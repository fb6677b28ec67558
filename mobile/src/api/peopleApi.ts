export * from './people/appeals';
export * from './people/evaluation';
export * from './people/payroll';
export * from './people/profiles';
export * from './people/staffing';
export * from './people/timesheets';
