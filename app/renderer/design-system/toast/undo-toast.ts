import { showToast } from './toasts.tsx'

const UNDO_MS = 7000
const PLAIN_MS = 4000

export type ToastUndo = {
  label: string
  onUndo: () => void
  /** The real work: runs once, when the toast has gone without an undo. */
  onCommit?: () => void
}

/** Says what was just done and, given an undo, offers to take it back. */
export function showUndoToast(title: string, undo?: ToastUndo): void {
  const position = 'top-center'
  if (!undo) return void showToast({ title }, { position, duration: PLAIN_MS })

  let isSettled = false
  const settleWith = (action?: () => void) => () => {
    if (isSettled) return
    isSettled = true
    action?.()
  }
  const commit = settleWith(undo.onCommit)
  showToast(
    { title, action: { label: undo.label, onClick: settleWith(undo.onUndo) } },
    { position, duration: UNDO_MS, onAutoClose: commit, onDismiss: commit },
  )
}
