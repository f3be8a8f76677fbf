/*
 * Lets the user retype the texts of a Lottie clip, with one field for each group of layers that
 * say the same. A field keeps a draft while typing and commits it when it is left or taken away.
 * The commit becomes one text override per path of the group; the animation's own data stays as it
 * is.
 */
import { findClip, type ProjectEdit, setLottieOverrides } from '@kavrix/editor-document'
import { useEffectEvent, useLayoutEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { TextField } from '../../../design-system/index.ts'
import { useBeforeLeaving } from '../../canvas/interaction/index.ts'
import { editOf, type SidePanelProps } from '../../host/index.ts'
import { PanelHeader } from '../../parts/index.ts'
import { PanelBody, PanelFrame, useCloseWithout } from '../parts/index.ts'
import { lottieEditTargets } from './lottie-edit-targets.ts'

export function EditTextPanel({ host, onClose }: SidePanelProps) {
  const { t } = useTranslation('editor')
  const { text } = lottieEditTargets(host)
  // Called before the early return, because hooks must run in the same order on every render.
  useCloseWithout(text, onClose)
  if (!text) return null
  const { clip, fields } = text
  const label = t('text_advanced.text')
  // The key holds the clip and the paths, so another clip gets a fresh field and no draft carries
  // over to it. The number in the label appears only when there are several fields.
  return (
    <PanelFrame>
      <PanelHeader title={t('forms.labels.edit_text')} onClose={onClose} />
      <PanelBody>
        {fields.map(({ value, paths }, index) => (
          <LottieTextField
            key={[clip.id, ...paths].join('|')}
            label={fields.length > 1 ? `${label} ${index + 1}` : label}
            linked={paths.length}
            value={value}
            onCommit={(typed) => host.run(() => host.apply(retypeEdit(clip.id, paths, typed)))}
          />
        ))}
      </PanelBody>
    </PanelFrame>
  )
}

function retypeEdit(clipId: string, paths: readonly string[], value: string): ProjectEdit {
  return editOf((project) => {
    const clip = findClip(project, clipId)
    const overrides = (clip?.kind === 'lottie' && clip.overrides) || []
    // Earlier texts for these paths go first, so that each path ends up with a single one.
    // Retyping paths a and b over text a, fill a and text c leaves fill a, text c, text a and text
    // b.
    return setLottieOverrides(project, clipId, [
      ...overrides.filter(({ kind, path }) => kind !== 'text' || !paths.includes(path)),
      ...paths.map((path) => ({ kind: 'text' as const, path, value })),
    ])
  })
}

type LottieTextFieldProps = {
  label: string
  linked: number
  value: string
  onCommit: (value: string) => void
}

function LottieTextField({ label, linked, value, onCommit }: LottieTextFieldProps) {
  const { t } = useTranslation('native-editor')
  // Undefined means no draft, and the field then shows `value`; an emptied field is still a draft.
  const [typed, setTyped] = useState<string>()
  function commit(): void {
    // Dropping the draft lets the field follow `value` again. Once that has rendered, a further
    // call finds nothing to commit, so leaving by several routes does not repeat the edit.
    setTyped(undefined)
    if (typed !== undefined && typed !== value) onCommit(typed)
  }
  // A press on the canvas takes the field away before it is left.
  const commitLast = useEffectEvent(commit)
  // With no dependencies the cleanup runs on unmount, and the effect event lets it see the latest
  // draft instead of the first render's.
  useLayoutEffect(() => () => commitLast(), [])
  useBeforeLeaving(commit)
  return (
    <label className="flex flex-col gap-1">
      <span className="flex justify-between text-caption text-on-surface-muted">
        {label}
        {linked > 1 && <span>{t('lottie_text.linked', { count: linked })}</span>}
      </span>
      <TextField
        inputSize="sm"
        aria-label={label}
        value={typed ?? value}
        onValueChange={setTyped}
        onBlur={commit}
        onKeyDown={({ key, currentTarget, nativeEvent }) => {
          // Enter may also confirm an input method's composition, which must not end the typing.
          // Otherwise the blur leads to the commit.
          if (key === 'Enter' && !nativeEvent.isComposing) currentTarget.blur()
        }}
      />
    </label>
  )
}
