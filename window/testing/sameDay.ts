// The window's tests begin on the same morning, whenever they are run. From there the clock goes on.

const now = Date.now.bind(Date)
const shift = Date.parse('2026-12-16T10:00:00Z') - now()

Date.now = () => now() + shift
globalThis.Date = new Proxy(Date, {
  construct: (Real, given, Made) => Reflect.construct(Real, given.length > 0 ? given : [now() + shift], Made),
})
