import { texts } from './pair.ts'

// Each text in French, then in English.
export const common = texts({
  cancel: ['Annuler', 'Cancel'],
  close: ['Fermer', 'Close'],
  save: ['Enregistrer', 'Save'],
  back: ['Revenir', 'Back'],
  ok: ['OK', 'OK'],
  later: ['Plus tard', 'Later'],
  edit: ['Modifier', 'Edit'],
  open: ['Ouvrir', 'Open'],
  retry: ['Réessayer', 'Retry'],
  dayPlaceholder: ['jj/mm/aaaa', 'dd/mm/yyyy'],
  notADay: ['Écrivez un jour qui existe, comme 17/07/2026.', 'Write a day that exists, such as 17/07/2026.'],
  needed: ['Ce champ est obligatoire.', 'This field is required.'],
  notAnAddress: [
    'Écrivez une adresse entière, comme contact@entreprise.example.',
    'Write a whole address, such as contact@company.example.',
  ],
  gone: [
    'Introuvable à cet endroit : déplacé, supprimé, ou sur un disque débranché.',
    'No longer there: moved, deleted, or on a drive that is unplugged.',
  ],
  notOpened: ['Aucun programme de cet ordinateur n’a pu l’ouvrir.', 'No program on this computer could open it.'],
  pickDay: ['Choisir un jour', 'Choose a day'],
  quote: ['« {{text}} »', '“{{text}}”'],
})
