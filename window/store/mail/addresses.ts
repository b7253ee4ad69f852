/**
 * The one plain address that a text is, or ''. Addresses also come from received mails and from models, and none of them
 * may bring a second recipient along.
 */
export function plainAddress(text: string | undefined): string {
  const address = text?.trim() ?? ''
  return /^[^\s\p{C}@,;:<>()[\]"\\]+@[^\s\p{C}@,;:<>()[\]"\\]+$/u.test(address) ? address : ''
}
