// What the trades of a site are called, in either language: "plombier" in a list, "Plomberie" in a firm's name, "CVC —
// plomberie" on the site's sheet, "PLOMBE" in a register that cuts its codes short.

/** One trade a line. Plurals go without saying. */
const TRADE_WORDS = `
  grosoeuvre go maconnerie macon beton construction btp batiment masonry brickie concrete builder building
  vrd tp terrassement terrassier voirie assainissement groundwork groundworker civil paving drainage
  demolition demolisseur curage
  desamiantage amiante asbestos
  charpente charpentier ossature carpentry carpenter chippy timber
  couverture couvreur toiture zinguerie zingueur roof roofing roofer
  etancheite etancheur etanch waterproofing
  facade facadier ravalement bardage bardeur enduit ite cladding rendering
  menuiserie menuisier agencement agenceur joinery joiner fitout
  exterieur exterieure fenetre fermeture alu aluminium porte external exterior window door
  interieur interieure internal interior
  vitrerie vitrier vitrage miroiterie miroitier glazing glazier glass
  serrurerie serrurier metallerie metallier metal ferronnerie ferronnier steel steelwork
  platrerie platrier platre plaquiste placo cloison plafond drylining dryliner partition plastering plasterer ceiling
  isolation insulation calorifuge
  electricite electricien electrique elec cfo cfa courant electrical electrician electric sparky
  plomberie plombier plb sanitaire plumbing plumber
  cvc chauffage chauffagiste clim climatisation climatique ventilation vmc thermique fluide hvac heating htg mechanical
  froid frigoriste refrigeration
  peinture peintre decoration deco painting painter decorating decorator
  sol solier moquette parquet resine floor flooring
  carrelage carreleur faience tiling tiler
  ascenseur ascensoriste lift elevator
  cuisine cuisiniste kitchen
  paysage paysagiste espacevert landscape landscaping landscaper
  nettoyage cleaning cleaner
  echafaudage echafaudeur scaffold scaffolding scaffolder
  cloture fence fencing
  photovoltaique solaire solar
  ssi incendie desenfumage alarme alarm sprinkler
  controle controleur
  sps csps
  geometre surveyor
  structure structural
  acoustique acousticien acoustic
  bet
  moe architecte archi architect architecture designer
  moa mairie client employer
  opc pilotage pilote`
  .trim()
  .split('\n')
  .map((words) => words.trim().split(' '))

const BY_WORD = new Map(TRADE_WORDS.flatMap((words, trade) => words.map((word) => [word, trade])))

/** Those of several words. */
const PHRASES: [RegExp, string][] = [
  [/\bgros o(?:e[a-z]*)?\b/g, 'grosoeuvre'],
  [/\bmaitr(?:e|ise) (?:d )?oeuvre\b/g, 'moe'],
  [/\bmaitr(?:e|ise) (?:d )?ouvrage\b/g, 'moa'],
  [/\bbureau de controle\b/g, 'controle'],
  [/\bbureau (?:d )?etudes?\b/g, 'bet'],
  [/\bespaces? verts?\b/g, 'espacevert'],
  // Where there is but one.
  [/\bmain contractor\b|^(?:contractor|entreprise generale)$/g, 'grosoeuvre'],
  [/\bfit out\b/g, 'fitout'],
  [/\bm ?& ?e\b/g, 'mechanical electrical'],
]

/** A folded text in which each trade is one word. */
export function joinTrades(text: string): string {
  return PHRASES.reduce((joined, [phrase, word]) => joined.replace(phrase, word), text)
}

/** The trade that a word names, by its number above. "charp." may be cut short. */
export function tradeOf(word: string): number | undefined {
  const trade = BY_WORD.get(word) ?? BY_WORD.get(word.replace(/s$/, ''))
  return trade ?? (/^[a-z]{3,}\.$/.test(word) ? tradeBeginning(word.slice(0, -1)) : undefined)
}

function tradeBeginning(letters: string): number | undefined {
  const found = TRADE_WORDS.flatMap((words, trade) => (words.some((word) => word.startsWith(letters)) ? trade : []))
  return found.length === 1 ? found[0] : undefined
}
