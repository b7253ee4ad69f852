import { closeSync, openSync, readFileSync, writeSync } from 'node:fs'
import { DatabaseSync } from 'node:sqlite'
import { pathToFileURL } from 'node:url'

export const WRITTEN_AT = '2025-03-04T08:00:00.000Z'

/** A database as the first versions wrote it, with two sites. Their folders lie in `home`. */
export function writeFrenchFile(path: string, home: string): void {
  const db = new DatabaseSync(path)
  db.exec(`
    PRAGMA journal_mode = WAL;
    BEGIN;
    CREATE TABLE meta (key TEXT PRIMARY KEY, value TEXT NOT NULL);
    CREATE TABLE documents (
      kind TEXT NOT NULL, id TEXT NOT NULL, chantier_id TEXT, json TEXT NOT NULL, updated_at TEXT NOT NULL,
      PRIMARY KEY (kind, id));
    CREATE TABLE secrets (id TEXT PRIMARY KEY, blob BLOB NOT NULL, updated_at TEXT NOT NULL);
    INSERT INTO meta VALUES ('schema', '1');
    INSERT INTO secrets VALUES ('modele-cle', x'736b2d31', '${WRITTEN_AT}');
  `)
  const insert = db.prepare('INSERT INTO documents VALUES (?, ?, ?, ?, ?)')
  const courrier = { dossierId: 'f1', dossierNom: 'Gymnase', boiteReception: false, dernierRecu: null, releveLe: null }
  const gymnase = { id: 'gym', nom: 'Gymnase', code: 'GYM', dir: `${home}/Gymnase`, creeLe: WRITTEN_AT, courrier }
  const parc = { id: 'parc', nom: 'Résidence du Parc', code: 'RDP', dir: `${home}/Parc`, creeLe: WRITTEN_AT }
  const reglages = { cabinetNom: 'Cabinet Roche', opcNom: 'Anne Roche', traitementLocal: true, langue: 'fr' }
  insert.run('chantier', 'gym', 'gym', JSON.stringify(gymnase), '2024-11-04T08:00:00.000Z')
  insert.run('chantier', 'parc', 'parc', JSON.stringify(parc), WRITTEN_AT)
  insert.run('etat', 'parc', 'parc', JSON.stringify(ETAT), WRITTEN_AT)
  insert.run('reglages', 'app', null, JSON.stringify(reglages), WRITTEN_AT)
  db.exec('COMMIT')
  db.close()
}

/** Enough to fill some pages. */
export const LATER_RECORDS = Array.from({ length: 30 }, (_, id) => ({ id, text: '.'.repeat(500) }))

/** Writes over the page of a closed database on which a text stands. */
export function damagePageOf(path: string, text: string): void {
  // The first page of a table that has grown still holds what it once did, unused.
  const place = readFileSync(path).lastIndexOf(text)
  if (place < 0) throw new Error(`"${text}" is not in the file`)
  damagePage(path, Math.floor(place / 4096) + 1)
}

/** Writes over the first page of a table or an index. */
export function damageRootOf(path: string, name: string): void {
  const address = pathToFileURL(path)
  address.search = 'immutable=1'
  const db = new DatabaseSync(address, { readOnly: true })
  const row = db.prepare('SELECT rootpage FROM sqlite_schema WHERE name = ?').get(name)
  db.close()
  damagePage(path, row!.rootpage as number)
}

export function damagePage(path: string, page: number): void {
  const file = openSync(path, 'r+')
  writeSync(file, Buffer.alloc(4096, 0x5a), 0, 4096, (page - 1) * 4096)
  closeSync(file)
}

const chantier = {
  id: 'parc',
  code: 'RDP',
  name: 'Résidence du Parc',
  commune: 'Nantes',
  description: 'brouillon',
  maitreOuvrage: 'Habitat Loire',
  maitreOeuvre: 'Atelier Brun',
  moaEmail: 'moa@loire.example',
  phase: 'clos-couvert',
  progress: 55,
  meetingCadence: 'mardi 9h00',
  coordinatorReferentId: 'opc',
  expectedDelivery: '2027-06-30',
}

const action = { chantierId: 'parc', lotCode: 'ETA', intervenantId: 'int-parc-etanche', owner: 'Étanche Ouest' }

const ETAT = {
  version: 2,
  today: '2025-03-04',
  cabinet: {
    id: 'cabinet-local',
    branding: { name: 'Cabinet Roche', accent: 'brique', footerLine: '', marqueBlanche: false },
    members: [{ id: 'opc', name: 'Anne Roche', role: 'OPC', initials: 'AR', accessRole: 'membre' }],
  },
  chantiers: [chantier],
  chantier,
  intervenants: [
    {
      id: 'int-parc-etanche',
      chantierId: 'parc',
      lotCode: 'ETA',
      entreprise: 'Étanche Ouest',
      contact: 'Léa Roux',
      email: 'lea@etanche.example',
      convoque: true,
    },
  ],
  actions: [
    {
      ...action,
      id: 'a-parc-a-001',
      ref: 'A-001',
      description: 'Reprendre les acrotères de la cage C',
      openedInCr: 1,
      echeance: '2025-02-20',
      statut: 'ouverte',
      reports: [{ cr: 1, previousDeadline: '2025-02-06', motif: 'intempéries' }],
      source: 'reunion',
    },
    {
      ...action,
      id: 'a-parc-a-002',
      ref: 'A-002',
      description: 'Fournir le PV de mise en eau',
      openedInCr: 1,
      closedInCr: 1,
      statut: 'soldee',
      reports: [],
      source: 'manuel',
    },
  ],
  crs: [
    {
      id: 'cr-parc-001',
      chantierId: 'parc',
      number: 1,
      reference: 'RDP-001',
      type: 'reunion-chantier',
      date: '2025-02-04',
      titre: 'Réunion de lancement des toitures',
      statut: 'diffuse',
      authorId: 'opc',
      synthese: 'Les toitures commencent par la cage C.',
      attendees: [{ nom: 'Léa Roux', statut: 'excuse', entreprise: 'Étanche Ouest' }],
      decisions: [{ description: 'La grue reste jusqu’en avril.' }],
      reserves: [
        {
          id: 'res-parc-1-1',
          description: 'Flache',
          localisation: 'Cage C',
          lotCode: 'ETA',
          severity: 'low',
          statut: 'levee',
        },
      ],
      pointsBloquants: [{ description: 'Accès pompiers' }],
      sources: [],
      langue: 'fr',
      diffusedAt: '2025-02-04T17:00:00',
    },
  ],
  emails: [],
  teams: [],
  pieces: [
    {
      id: 'pc-parc-pg-01-1',
      chantierId: 'parc',
      kind: 'planning',
      ref: 'PG-01',
      titre: 'Planning des toitures',
      date: '2025-02-03',
      meta: '',
      auteur: 'Atelier Brun',
      texte: 'Les acrotères de la cage C sont livrés le 20 février.',
      refs: ['A-001'],
      engagements: [{ description: 'Livrer les acrotères', owner: 'Étanche Ouest', disposition: 'nouvelle-action' }],
      engagementsTraites: true,
    },
  ],
  feuilles: [
    {
      id: 'f-parc-f-001',
      ref: 'F-001',
      chantierId: 'parc',
      question: 'Qu’est-ce qui traîne en toiture ?',
      workflow: 'souffrance',
      titre: 'En souffrance en toiture',
      sousTitre: 'Une action en retard',
      creeLe: '2025-03-04T09:00:00',
      lues: ['pc-parc-pg-01-1'],
      modele: 'demo',
      origine: 'planifiee',
      sections: [
        {
          titre: 'Ce qui attend',
          blocs: [
            { kind: 'p', inline: ['La livraison était promise en février.', { cite: 1 }] },
            { kind: 'liste', items: [[{ ref: 'A-001' }]] },
            { kind: 'tableau', colonnes: ['Lot', 'Retard'], lignes: [[['ETA'], ['douze jours']]] },
            { kind: 'vide', texte: 'Rien d’autre.' },
          ],
        },
      ],
      citations: [{ n: 1, pieceId: 'pc-parc-pg-01-1', extraits: ['livrés le 20 février'] }],
      propositions: [
        {
          id: 'p1',
          kind: 'reporter',
          ref: 'A-001',
          nouvelleEcheance: '2025-03-18',
          motif: 'pluie',
          statut: 'proposee',
          cites: [1],
        },
        { id: 'p2', kind: 'classer', titre: 'Toiture', texte: 'À suivre.', statut: 'ignoree', cites: [] },
      ],
    },
  ],
  activity: [
    { id: 'v1', chantierId: 'parc', kind: 'cr-diffuse', date: '2025-02-04T17:00:00', label: 'RDP-001', meta: '' },
  ],
  journal: [
    {
      id: 'j-1',
      date: '2025-03-04T09:00:00',
      kind: 'feuille',
      titre: 'Feuille F-001 rédigée',
      lien: { type: 'feuille', id: 'f-parc-f-001' },
      outils: ['Registre'],
    },
  ],
  engagementsTraites: [],
  relancees: ['A-001'],
  seq: 2,
  derniereTournee: '2025-03-04',
  derniereIndexation: '2999-01-01T00:00:00.000Z',
  brouillonCr: null,
  dossierLocal: null,
}
