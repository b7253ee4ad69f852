import sharp from 'sharp'

// No picture comes twice, and several are worked on at a time: a cache and more threads would only hold memory.
sharp.cache(false)
sharp.concurrency(1)

export default sharp
