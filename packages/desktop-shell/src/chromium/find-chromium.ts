import { findProgram } from '../find-program.ts'

export const CHROMIUM_NAMES = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
]

export const findChromium = (): string => {
  const program = findProgram(...CHROMIUM_NAMES)
  if (program) return program
  throw new Error(`No browser was found; one of these is needed: ${CHROMIUM_NAMES.join(', ')}`)
}
