export { AdvisorScreen } from './AdvisorScreen';
