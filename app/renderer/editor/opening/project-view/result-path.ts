import { appPath, type Locale } from '../../../foundation/locale/index.ts'

/** Where a conversation shows one of its projects. */
export function resultPathOf(conversationId: string, projectId: string, locale: Locale): string {
  const query = new URLSearchParams({ clip: projectId })
  return `${appPath('conversationResults', { conversationId }, locale)}?${query}`
}
