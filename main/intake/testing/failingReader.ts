// Answers what nobody asked, says why it fails, and ends.
process.once('message', () => {
  process.send!({ id: 99, ok: true, result: 'nobody asked' })
  const { name, message, stack } = new Error('out of words')
  process.send!({ type: 'diagnostic', name, message, stack, handled: false }, () => process.exit(1))
})
