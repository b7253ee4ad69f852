// What the trades of a site are called: "plombier" in a list, "Plomberie" in a firm's name, "CVC — plomberie" on the
// site's sheet, "PLOMBE" in a register that cuts its codes short.

/** One trade a line, by the beginnings of its words where they end in a star. "Sous-sol" names none. */
const WORDS = `
  gros oeuvre|go|macon*|masonry|beton|brick*|btp|main contractor
  vrd|tp|terrass|terrassem*|terrassier*|voirie|reseau*|groundwork*
  demoli*
  charp*|carpent*
  couv|couver*|couvreur*|toiture*|zing*|roof*
  etanch*|waterproof*
  facad*|raval*|bardage|cladding
  menuis*|agencement*|agenceur*|joiner*|fit out
  exter*|ext|alu|alumin*|fenetre*|window*
  int|inter|interieur*|interior*
  vitr*|miroit*|glaz*
  serrur*|metal*|steel*
  platr*|plaqu*|placo|cloison*|drylin*|plaster*
  isol*|insul*
  elec*|courant*|cfo|cfa|sparky
  plomb*|plumb*|sanitaire*
  cvc|chauff*|clim*|ventil*|fluide*|heating|hvac|mechanical|m e
  froid|frigor*
  peint*|paint|painter*|painting*|deco|decorat*
  (?<!sous.)sols?|floor*
  carrel*|tiler|tiling
  ascens*|lift*
  cuisin*|kitchen*
  paysag*|landscap*|espaces verts
  nettoyage*|cleaner*|cleaning*
  echaf*|scaffold*
  controle|bureau de controle
  bet|bureau d etudes|struct*
  moe|archi*|maitre d oeuvre|maitrise d oeuvre
  mairie|ville|commune
  moa|client|maitre d ouvrage|maitrise d ouvrage`
  .trim()
  .split('\n')
  .map((words) => words.trim())

const TRADES = WORDS.map((words) => new RegExp(String.raw`\b(?:${words.replaceAll('*', String.raw`\w*`)})\b`, 'g'))

/** The trades that a folded text names, each by a number, and what else it says. */
export function splitTrades(text: string): { trades: string[]; rest: string } {
  // "MINT" and "MEXT" are two.
  let rest = text.replace(/\bm(?=(?:int|ext)\b)/g, 'menuiserie ')
  const trades = TRADES.flatMap((words, at) => {
    const before = rest
    rest = rest.replace(words, ' ')
    return rest === before ? [] : `trade ${at}`
  })
  return { trades, rest }
}

/** The trades that a folded text begins to name: "gros oe". */
export function tradesBegunBy(text: string): string[] {
  return WORDS.flatMap((words, at) => (`|${words}`.includes(`|${text}`) ? `trade ${at}` : []))
}
