import { registerRootComponent } from 'expo';
import './src/app/startup/begin';
import './src/app/registrations';
import { App } from './src/app/App';

registerRootComponent(App);
