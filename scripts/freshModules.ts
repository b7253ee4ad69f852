import { vi } from 'vitest'

// Test files share a process, so that the libraries load once. Our own modules load anew for each: what one file has left
// in them, a refused key for instance, must not meet the next.
vi.resetModules()
