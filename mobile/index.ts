import { registerRootComponent } from 'expo';
import { Start } from './src/session/Start';

registerRootComponent(Start);
