/**
 * The floors of the house, from the top. A file imports from its own room and from the floors below it; rooms that
 * share a floor know nothing of each other. A name is a folder or a single file of that half.
 */
export const FLOORS = {
  service: [
    'main.ts',
    'house',
    'demo',
    // Outside the service's folder. They may share a provider's wire format with its room.
    'simulators',
    'server.ts',
    'endpoints.ts',
    'admin-actions.ts books.ts jobs.ts',
    'console',
    'team',
    'partners',
    'uti',
    'pan',
    'banking bills gifts shop',
    'recharge',
    'wallet',
    'accounts',
    'routing',
    'money',
    'messaging',
    'frame',
    'database',
  ],
  client: [
    'main.tsx build',
    'App.tsx prefetch.ts start.ts',
    'routes.tsx',
    'pages.ts gallery',
    'AdminRoutes.tsx',
    'admin-pages.ts',
    'console',
    'home team',
    'partners documents',
    'uti',
    'pan',
    'banking bills gifts shop',
    'accounts',
    'recharge',
    'wallet',
    'routing messaging website',
    'lists office',
    'paying',
    'shell',
    'inbox receipt',
    'menu.ts',
    'kit',
    'logos frame',
  ],
};

export type Half = keyof typeof FLOORS;
