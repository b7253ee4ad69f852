import { isWithoutDisplay, type SystemDesk } from './linuxDialogs.ts'
import type { Question } from './page/drawDialog.ts'

/** The only words of this layer: what it needs from the system, when that is not there. */
const MISSING = {
  browser: {
    fr: [
      'Il manque un navigateur',
      'La fenêtre de Quillbeam s’appuie sur Chromium, Chrome, Edge ou Brave. Installez l’un d’eux, puis relancez Quillbeam.',
      'Quitter',
    ],
    en: [
      'A browser is missing',
      'Quillbeam’s window rests on Chromium, Chrome, Edge or Brave. Install one of them, then start Quillbeam again.',
      'Quit',
    ],
  },
  answer: {
    fr: [
      'La fenêtre de Quillbeam reste vide',
      'Le navigateur qui l’affiche ne répond pas. Il est peut-être lent. Sinon, les réglages de votre entreprise empêchent Quillbeam de s’en servir : demandez à votre service informatique d’autoriser les outils de développement du navigateur (DeveloperToolsAvailability, RemoteDebuggingAllowed).',
      'Attendre',
      'Quitter',
    ],
    en: [
      'Quillbeam’s window stays empty',
      'The browser that shows it does not answer. It may be slow. If not, your company’s settings keep Quillbeam from using it: ask your IT department to allow the browser’s developer tools (DeveloperToolsAvailability, RemoteDebuggingAllowed).',
      'Wait',
      'Quit',
    ],
  },
  data: {
    fr: [
      'Quillbeam ne peut pas démarrer',
      'Le dossier de ses données ne peut pas être créé ou ouvert. Vérifiez ses droits d’accès et la place sur le disque.',
      'Quitter',
    ],
    en: [
      'Quillbeam cannot start',
      'The folder for its data cannot be made or opened. Check its access rights and the room on the disk.',
      'Quit',
    ],
  },
  dialogs: {
    fr: [
      'Il manque un programme',
      'Pour choisir un dossier ou un fichier, installez « zenity », puis recommencez.',
      'OK',
    ],
    en: ['A program is missing', 'To choose a folder or a file, install “zenity”, then try again.', 'OK'],
  },
  windowsDialogs: {
    fr: [
      'La fenêtre de choix ne peut pas s’ouvrir',
      'C’est PowerShell qui l’affiche, et ce poste l’en empêche. Demandez à votre service informatique de l’autoriser.',
      'OK',
    ],
    en: [
      'The dialog cannot open',
      'PowerShell shows it, and this machine prevents that. Ask your IT department to allow it.',
      'OK',
    ],
  },
} as const

export function explainMissing(what: keyof typeof MISSING, locale: string, reason?: string) {
  const [message, advice, ...buttons] = MISSING[what][locale.startsWith('fr') ? 'fr' : 'en']
  const detail = reason ? `${advice}\n\n${reason}` : advice
  return { kind: 'error' as const, message, detail, buttons, defaultId: 0, cancelId: 0 }
}

interface Explanations {
  locale: string
  /** Shows in our own window what to install, or what the dialog would have said, with its buttons. */
  show: (question: Question) => Promise<number>
  /** Is told why no dialog could be shown. */
  note: (reason: string) => void
  platform?: NodeJS.Platform
}

/** The system's dialogs, for a machine that may have no program for them, or forbid it. */
export function withExplanations(system: SystemDesk, explanations: Explanations): SystemDesk {
  const { locale, show, note, platform = process.platform } = explanations
  const noted = (error: Error): void => note(`${error.message}: ${String(error.cause ?? '').trim()}`)
  const choose = (choice: Promise<string | null>) =>
    choice.catch(async (error: Error) => {
      if (error.message !== 'dialog_unavailable') throw error
      noted(error)
      await show(explainMissing(platform === 'win32' ? 'windowsDialogs' : 'dialogs', locale))
      return null
    })
  return {
    ...system,
    pick: (options) => choose(system.pick(options)),
    save: (options) => choose(system.save(options)),
    async ask(question) {
      const text = textOf(question)
      // A display that is named may not be there: a failure is also written where the application was started.
      if (isWithoutDisplay() || question.kind === 'error') console.error(text)
      return system.ask(question).catch((error: Error) => {
        noted(error)
        return show(question)
      })
    },
  }
}

export function textOf({ message, detail }: { message: string; detail?: string }): string {
  return [message, detail].filter(Boolean).join('\n\n')
}
