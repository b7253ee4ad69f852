import { expect, test } from 'vitest'
import { windowsConversion } from './convertPhotos.ts'

test('the conversion of a photo on Windows cannot be led astray by a name', () => {
  const script = windowsConversion("C:\\Users\\L'Hôte’; calc", 'C:\\photo.jpg')
  expect(script).toContain("OpenRead('C:\\Users\\L''Hôte’’; calc')")
})
