const STOPWORDS_FR =
  'le la les l un une des du de d et ou a à au aux en dans sur sous par pour avec sans que qui quoi qu est sont ont ce cet cette ces se sa son ses il elle ils elles on nous vous ne pas plus y il faut quel quelle quels quelles depuis comme quand comment pourquoi combien dit dire'

const STOPWORDS_EN =
  'the an and or but if then than that this these those is are was were be been being am do does did have has had having will would shall should can could must might of to in into on onto at by for with within without from about over under below above between during since until before after out up down off as it its they them their there here we us our you your he she his her him me my what which who whom whose when where why how all any some none no not each every both more most other such only same so too very just also still yet via'

export const STOPWORDS = new Set(`${STOPWORDS_FR} ${STOPWORDS_EN}`.split(' '))
