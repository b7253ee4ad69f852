import type { Transport } from './connectPage.ts'

/** Whatever would take a page off its document, or download something, is called off and told to the main part. */
export function stayOnDocument(transport: Transport): void {
  navigation.addEventListener('navigate', (event) => {
    const stays = event.destination.sameDocument || event.navigationType === 'reload'
    if (!event.cancelable || (stays && event.downloadRequest === null)) return
    event.preventDefault()
    transport.send('desktop:link', { address: event.destination.url, newWindow: false })
  })
  // The window that the browser would open is closed at once, and the page that opened it would wait for it for ever.
  window.open = (address = '') => {
    transport.send('desktop:link', { address: new URL(address, location.href).href, newWindow: true })
    return null
  }
}
