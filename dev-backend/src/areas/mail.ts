import type { Area } from '../core/area';
import { seedDemo, seedLarge } from './mail/seeds';

export const mailArea: Area = { seedDemo, seedLarge };
