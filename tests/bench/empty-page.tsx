import { createRoot } from 'react-dom/client';

const mount = document.getElementById('root');
if (mount) createRoot(mount).render(<p id="done">Mabrel</p>);
