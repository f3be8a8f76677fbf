import type { ProjectEdit } from '@kavrix/editor-document'
import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react'

import { useBeforeLeaving } from '../canvas/interaction/index.ts'
import { commitDraft, type EditorHost, isInProject } from '../host/index.ts'

export type EditMaker<Value> = (value: Value) => ProjectEdit

export type EditingProps<Value> = {
  host: EditorHost
  value: Value
  edit: EditMaker<Value>
  onApplied?: (value: Value) => void
}

type PendingEdit = { host: EditorHost; edit?: ProjectEdit; onApplied?: () => void }

/**
 * A value on its way into the document. It belongs to what was selected when it was chosen: a press
 * on another clip changes the selection before any field is left or any popover closes, and a
 * control that goes away hears of neither.
 */
export function useLiveEdit<Value, Shown = Value>(props: EditingProps<Value>) {
  const [shown, setShown] = useState<Shown>()
  const pending = useRef<PendingEdit>(undefined)

  /** Without a value, what is shown is not acceptable. */
  function change(nextShown: Shown, chosen: Value | undefined): void {
    const { host, value, onApplied } = props
    setShown(nextShown)
    pending.current = { host }
    if (chosen === undefined) return
    host.run(() => {
      // Made now, since it may be for letters that are no longer selected when it is applied.
      const edit = props.edit(chosen)
      if (chosen !== value) pending.current = { host, edit, onApplied: () => onApplied?.(chosen) }
      host.draft(edit)
    })
  }

  function end(isKept: boolean): void {
    if (!pending.current) return
    const { host, edit, onApplied } = pending.current
    pending.current = undefined
    setShown(undefined)
    commitDraft(host, isKept && isSelectionInProject(host) ? edit : undefined, onApplied)
  }

  const settle = () => end(true)
  const leaveTarget = useEffectEvent(settle)
  const target = JSON.stringify(props.host.selection)
  // oxlint-disable-next-line react/exhaustive-effect-dependencies -- the clean-up is the point
  useLayoutEffect(() => () => leaveTarget(), [target])
  useBeforeLeaving(settle)

  return { shown, change, settle, revert: () => end(false) }
}

function isSelectionInProject(host: EditorHost): boolean {
  const { selection, editor } = host
  const ids = selection.kind === 'items' ? selection.ids : [selection.clipId]
  return editor !== undefined && isInProject(host, ids)
}
