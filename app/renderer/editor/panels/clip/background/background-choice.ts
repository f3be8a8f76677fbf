import type { Backdrop, ProjectEdit } from '@kavrix/editor-document'

import type { EditorHost } from '../../../host/index.ts'

/** What each tab of the background panel works with. */
export type BackgroundChoice = {
  host: EditorHost
  current: Backdrop | undefined
  editTo: (backdrop: Backdrop) => ProjectEdit
  /** A backdrop whose medium must be imported first comes as the task that does it. */
  choose: (backdrop: Backdrop | (() => Promise<Backdrop>)) => void
}
