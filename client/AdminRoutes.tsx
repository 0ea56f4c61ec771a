/*
 * Gives the router one layout route whose children are the admin pages, "/admin/users" shortened
 * to "/users", and redirects a path that matches none of them to "/".
 */
import { Navigate, type RouteObject, useRoutes } from 'react-router';
import { adminPages } from './admin-pages.ts';
import { routesOf } from './kit/page.tsx';
import AdminLayout from './shell/AdminLayout.tsx';

const routes: RouteObject[] = [
  {
    element: <AdminLayout />,
    // The router matches here only what follows "/admin".
    children: routesOf(adminPages).map((route) => ({
      ...route,
      path: route.path.replace(/^\/admin\/?/, '/'),
    })),
  },
  { path: '*', element: <Navigate to="/" replace /> },
];

export default function AdminRoutes() {
  return useRoutes(routes);
}
