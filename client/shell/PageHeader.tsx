import { ArrowLeft } from 'lucide-react';
import { useLocation, useNavigate } from 'react-router';
import { closeNearer, pageBack } from '../frame/back-button.ts';
import { IconButton } from '../kit/IconButton.tsx';

/** From these pages back leads home, whatever was open before. */
const mainPages = new Set(['/user/', '/user/wallet', '/user/reports', '/user/more', '/user/profile']);

/** The router counts the entries of this app in the history; an outside page may lie before the first one. */
export const cameFromHere = () => Number(window.history.state?.idx) >= 1;

export function PageHeader({ title }: { title: string }) {
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const back = () => (mainPages.has(pathname) || !cameFromHere() ? navigate('/user') : pageBack());
  return (
    <header className="flex animate-rise items-center gap-3 pt-4 pb-4 side:pt-8">
      <IconButton
        icon={ArrowLeft}
        label="Back"
        onClick={() => closeNearer() || back()}
        className="bg-card shadow-card hover:bg-card print:hidden"
      />
      <h1 className="min-w-0 truncate font-semibold text-xl">{title}</h1>
    </header>
  );
}
