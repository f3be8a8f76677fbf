import { type Composition, locateItem, type ProjectEdit } from '@kavrix/editor-document'

import type { EditorHost } from './editor-host.ts'

type DraftingHost = Pick<EditorHost, 'run' | 'apply' | 'draft'>

/** The edit of a change that cannot cost a transition. */
export function editOf(change: (project: Composition) => Composition): ProjectEdit {
  return (project) => ({ project: change(project), dropped: [] })
}

/** After an `await`, the host's own `project` may be out of date. */
export function newestProjectOf({ editor, project }: EditorHost): Composition {
  return editor?.store.getSnapshot().document.project ?? project
}

/** The Delete key and undo work while the pointer holds an item, and take it away. */
export function isInProject(host: EditorHost, ids: readonly string[]): boolean {
  const project = newestProjectOf(host)
  return ids.every((id) => locateItem(project, id))
}

export function draftEdit(host: DraftingHost, edit: ProjectEdit): void {
  host.run(() => host.draft(edit))
}

/** Ends a gesture: applies its edit, if it made one, and drops the draft whatever happens. */
export function commitDraft(host: DraftingHost, edit?: ProjectEdit, onApplied?: () => void): void {
  host.run(() => {
    try {
      if (!edit) return
      host.apply(edit)
      onApplied?.()
    } finally {
      host.draft()
    }
  })
}
