import { Construction } from 'lucide-react';
import { EmptyState } from './kit/EmptyState.tsx';

/** Stands where a screen will be, and says so. */
export const PlaceholderPage = ({ title }: { title: string }) => (
  <EmptyState icon={Construction} title={title} text="This page is not there yet. It is still being built." />
);
