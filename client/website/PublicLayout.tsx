import { Link, Outlet } from 'react-router';

/** The frame of the pages that everybody may read. */
export default function PublicLayout() {
  return (
    <>
      <header className="mx-auto flex max-w-5xl items-center justify-between px-5 py-4">
        <Link to="/">
          <img src="/brand/kavro-logo.png" alt="Kavro" className="h-8" />
        </Link>
        <Link to="/login" className="font-semibold text-brand">
          Login
        </Link>
      </header>
      <main className="mx-auto max-w-5xl px-5">
        <Outlet />
      </main>
    </>
  );
}
