// What the trades of a site are called, in either language. A trade stands in a list as "plombier", in a firm's name as
// "Plomberie", on a site's sheet as "CVC — plomberie", and in a register cut short as "PLOMBE".

/** One trade a line, by the beginnings of its words; those with a "$" are whole. */
const TRADE_WORDS = [
  'go$ gros.o macon masonr beton concrete main.contract',
  'vrd$ tp$ terras voirie enrobe groundw civils paving drainage',
  'demoli curage strip.out',
  'desami amiant asbest',
  'charpe ossatu carpen timber',
  'couver couvre toitur toit$ zingu roof',
  'etanch waterp',
  'facad ravale bardag cladd rendering',
  'menuis joiner agencem agenceu parquet fit.out',
  'exteri ext$ extern fenetr alumin alu$ window',
  'interi int$ intern',
  'vitr miroit glaz glass$',
  'serrur metal ferronn steel$ steelw',
  'platr plaqu cloiso placo$ plafon dryl partit plaster ceiling',
  'isola insul',
  'elec courant cfo$ cfa$ sparky',
  'plomb plumb sanitai',
  'cvc$ hvac$ chauff clim$ climat ventil thermi fluide heat$ heati htg$ mechan m.?&.?e$',
  'frigor froid$ refrig',
  'peint paint decora',
  'sol$ sols$ revet moquet resine floor',
  'carrel faienc tiler tiling',
  'ascens lift$ lifts$ elevator',
  'cuisin kitchen',
  'paysag espace landsc',
  'nettoy cleaning cleaner',
  'echafa scaff',
  'clotur fencing',
  'photov solaire solar$',
  'ssi$ incend fire$ alarm',
  'control',
  'sps$ csps$',
  'geomet survey',
  'structur struct$',
  'bet$ bureau.d.?etude',
  'moe$ archi$ archit maitr[a-z]*.d.?oeuvre designer',
  'moa$ maitr[a-z]*.d.?ouvrage mairie client$ employer',
  'opc$ pilota',
].map((words) => new RegExp(`(?<![a-z])(?:${words.replaceAll('$', '(?![a-z])').replaceAll(' ', '|')})[a-z]*`, 'g'))

/** The trades that a text names, by their lines above, and what else it says. It has no accents and no capitals. */
export function splitTrades(text: string): { trades: number[]; rest: string } {
  let rest = text
  const trades = TRADE_WORDS.flatMap((words, trade) => {
    const without = rest.replace(words, ' ')
    if (without === rest) return []
    rest = without
    return trade
  })
  return { trades, rest }
}
