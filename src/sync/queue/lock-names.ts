/*
 * The locks between the windows of the app, always taken in this order. Nobody who sells waits for a sync run, only
 * for one write of what it has brought.
 */

/** Held by a sync run and by everything that changes who is signed in. */
export const syncTransitionLockName = 'quillet:sync-transition';

/**
 * Held while a change of the books is read, checked and queued, and while the server's records come in. The push
 * lets it go first between two batches.
 */
export const writeTurnLockName = 'quillet:accounting-write';

/** Held while a command is queued or the session or the owner of the local data changes. */
export const localSessionFenceLockName = 'quillet:local-session-fence';

/** Held while the session's tokens are replaced. */
export const authRefreshLockName = 'quillet:auth-refresh';
