import { findClip, findClipOnLayers, type ProjectEdit } from '@kavrix/editor-document'
import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react'

import { useBeforeLeaving } from '../../canvas/interaction/index.ts'
import { commitDraft, draftEdit, type EditorHost } from '../../host/index.ts'

export type EditMaker<Value> = (value: Value) => ProjectEdit

export type EditingProps<Value> = {
  host: EditorHost
  value: Value
  edit: EditMaker<Value>
  onApplied?: (value: Value) => void
}

function commitFieldValue<Value>(
  host: EditorHost,
  oldValue: Value,
  newValue: Value | undefined,
  edit: EditMaker<Value>,
  onApplied?: (value: Value) => void,
): void {
  if (newValue === undefined || newValue === oldValue) return commitDraft(host)
  commitDraft(
    host,
    (project) => edit(newValue)(project),
    () => onApplied?.(newValue),
  )
}

/**
 * A value on its way into the document. It belongs to what was selected when it was chosen: a press
 * on another clip changes the selection before any field is left or any popover closes, and a
 * control that goes away hears of neither.
 */
export function useLiveEdit<Value, Shown = Value>(props: EditingProps<Value>) {
  const [shown, setShown] = useState<Shown>()
  const pending = useRef<EditingProps<Value> & { chosen: Value | undefined }>(undefined)

  /** Without a value, what is shown is not acceptable. */
  function change(nextShown: Shown, chosen: Value | undefined): void {
    setShown(nextShown)
    pending.current = { ...props, chosen }
    if (chosen !== undefined) draftEdit(props.host, (project) => props.edit(chosen)(project))
  }

  function end(isKept: boolean): void {
    if (!pending.current) return
    const { host, value, chosen, edit, onApplied } = pending.current
    pending.current = undefined
    setShown(undefined)
    const kept = isKept && isSelectionInProject(host) ? chosen : undefined
    commitFieldValue(host, value, kept, edit, onApplied)
  }

  const settle = () => end(true)
  const leaveTarget = useEffectEvent(settle)
  const target = JSON.stringify(props.host.selection)
  // oxlint-disable-next-line react/exhaustive-effect-dependencies -- the clean-up is the point
  useLayoutEffect(() => () => leaveTarget(), [target])
  useBeforeLeaving(settle)

  return { shown, change, settle, revert: () => end(false) }
}

function isSelectionInProject({ selection, editor }: EditorHost): boolean {
  if (!editor) return false
  const { project } = editor.store.getSnapshot().document
  const ids = selection.kind === 'items' ? selection.ids : [selection.clipId]
  return ids.every((id) => findClipOnLayers(project, id) ?? findClip(project, id))
}
