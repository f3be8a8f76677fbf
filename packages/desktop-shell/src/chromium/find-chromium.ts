import { findProgram } from '@kavrix/processes'

/** Google Chrome is none of them: it ignores extensions named at the start, and needs one here. */
export const CHROMIUM_NAMES = ['chromium', 'chromium-browser']

export const findChromium = (): string => {
  const program = findProgram(...CHROMIUM_NAMES)
  if (program) return program
  throw new Error(`No browser was found; one of these is needed: ${CHROMIUM_NAMES.join(', ')}`)
}
