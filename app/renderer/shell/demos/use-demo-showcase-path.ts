/*
 * Builds links to a demo's showcase page in the app's current locale.
 */
import { appPath, useAppLocale } from '../../foundation/locale/index.ts'

export function useDemoShowcasePath(): (demoId: string) => string {
  const locale = useAppLocale()
  return (demoId) => appPath('demoShowcase', { demoId }, locale)
}
