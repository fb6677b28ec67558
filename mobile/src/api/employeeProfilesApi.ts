export { listEmployeeProfiles } from './peopleApi';
