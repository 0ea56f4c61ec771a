import { everyAddressOpens } from './routes.ts';

everyAddressOpens({ width: 360, theme: 'light' });
