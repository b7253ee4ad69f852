export const TERMS_VERSION = '0000000000000000'
export const TERMS_TEXT = { fr: 'a\n', en: 'b\n' }
