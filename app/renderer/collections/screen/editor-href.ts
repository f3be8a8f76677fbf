import { appPath, type Locale } from '../../foundation/locale/index.ts'

type EditorOptions = {
  download?: boolean
  flow?: string
  /** The panel that is open at the start. */
  initialTool?: string
}

export function editorHref(
  projectId: string,
  collectionId: string,
  locale: Locale,
  { download, flow, initialTool }: EditorOptions = {},
): string {
  const query = new URLSearchParams({
    collectionId,
    ...(download && { download: '1' }),
    ...(flow && { flow }),
    ...(initialTool && { initialTool }),
  })
  return `${appPath('editor', { id: projectId }, locale)}?${query}`
}
