import { lazy, StrictMode, Suspense } from 'react'
import { createRoot } from 'react-dom/client'
import { App } from './shell/App.tsx'
import './look/look.css'

const Parts = lazy(async () => ({ default: (await import('./look/Parts.tsx')).Parts }))

const root = document.getElementById('root')
if (!root) throw new Error('The page has no place for the window')

createRoot(root).render(
  <StrictMode>
    {location.hash === '#parts' ? (
      <Suspense>
        <Parts />
      </Suspense>
    ) : (
      <App />
    )}
  </StrictMode>,
)
