/** How large the window is when it opens. */
export const WINDOW_SIZE = { width: 1480, height: 920 }

/** Users cannot make it smaller, unless their screen is. */
export const LEAST_WINDOW_SIZE = { minWidth: 1280, minHeight: 720 }
