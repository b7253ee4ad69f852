import { useEffect } from 'react'
import { registerStats } from '../../core/register.ts'
import { Counters } from '../look/Counters.tsx'
import { PageHead } from '../look/Page.tsx'
import { useText } from '../store/language.ts'
import { scheduleRounds } from '../store/rounds.ts'
import { initialize } from '../store/start.ts'
import { useDemo, useRegister } from '../store/state.ts'

/** The window's root. */
export function App() {
  const t = useText()
  const site = useDemo((state) => state.site)
  const pieces = useDemo((state) => state.pieces.length)
  const { open } = registerStats(useRegister())
  useEffect(() => {
    void initialize()
    scheduleRounds()
  }, [])
  return (
    <main className="page">
      <PageHead
        over={site.code}
        title={site.name}
        side={
          <Counters
            counters={[
              { label: t('shell.view.register'), value: open },
              { label: t('shell.view.dossier'), value: pieces },
            ]}
          />
        }
      />
    </main>
  )
}
