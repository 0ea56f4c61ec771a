import { createRoot } from 'react-dom/client';
import { App } from './App.tsx';
import './kit/tokens.css';

createRoot(document.getElementById('root')!).render(<App />);
