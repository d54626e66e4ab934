import { registerRootComponent } from 'expo';
import './src/app/registrations';
import { App } from './src/app/App';

registerRootComponent(App);
