import { type Composition, setItemText, type TextClip } from '@kavrix/editor-document'
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'

import { draftEdit, editOf, type EditorHost } from '../../host/index.ts'
import { useBeforeLeaving } from '../interaction/index.ts'
import { transparentText } from './text-edits.ts'

/** The text as typed so far: shown as a draft, and applied at the latest when the editing ends. */
export function useTypedText(host: EditorHost, clip: TextClip) {
  // Nothing is held once it is applied, so an undo from outside shows in the field.
  const [typed, setTyped] = useState<string>()
  const unapplied = useRef<string>(undefined)
  const value = typed ?? clip.text.value

  function type(text: string | undefined): void {
    unapplied.current = text
    setTyped(text)
  }

  function apply(): void {
    const text = unapplied.current
    if (text === undefined) return
    host.run(() => {
      if (text !== clip.text.value)
        host.apply(editOf((project) => setItemText(project, clip.id, text)))
      type(undefined)
    })
  }

  // The store drops its draft with every change of the document, and each of those is a new host.
  const clipId = clip.id
  const isApplied = value === clip.text.value
  useLayoutEffect(() => {
    const typedIn = (project: Composition) => setItemText(project, clipId, value)
    draftEdit(
      host,
      editOf((project) => transparentText(typedIn(project), clipId)),
    )
    host.keepTyped(isApplied ? undefined : editOf(typedIn))
  }, [host, clipId, value, isApplied])

  const finish = useEffectEvent(() => {
    // Dropping the draft through `run` last would wipe a failure to apply off the error line.
    host.run(() => host.draft())
    apply()
    host.keepTyped()
  })
  useEffect(() => () => finish(), [])
  useBeforeLeaving(apply)

  return { value, type, apply }
}
