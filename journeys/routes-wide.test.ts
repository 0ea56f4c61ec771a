import { everyAddressOpens } from './routes.ts';

everyAddressOpens({ width: 1280, theme: 'dark' });
