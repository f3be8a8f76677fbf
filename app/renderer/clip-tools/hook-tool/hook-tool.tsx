import type { EditorDocument } from '@kavrix/editor-document'
import { Lightbulb } from 'lucide-react'
import { type ReactNode, useId, useRef } from 'react'
import { useTranslation } from 'react-i18next'

import { Switch, Textarea } from '../../design-system/index.ts'
import type { Project } from '../../foundation/api/index.ts'
import { HookStylePicker } from '../hook/looks/index.ts'
import type { Opening } from '../hook/suggestions/index.ts'
import { type HookKind, HookKindIcon } from './hook-kind-icon.tsx'
import { MomentPicker } from './moment-picker.tsx'
import { useClipHook } from './use-clip-hook.ts'
import { useOpeningPicture } from './use-opening-picture.ts'

export function HookTool({ project, document }: { project: Project; document: EditorDocument }) {
  const { t } = useTranslation('collection_v2')
  const clipHook = useClipHook(project, document)
  const { text, textStyles } = clipHook
  const picture = useOpeningPicture(project, clipHook.shown)
  return (
    <div className="scrollbar-thin scroll-column @container min-h-0 flex-1 motion-safe:scroll-smooth">
      {!clipHook.hasAnyHook && <OpeningNote {...clipHook.opening} />}
      <div className="divide-y divide-outline">
        <HookSection kind="text" isOn={clipHook.isShown} onToggle={clipHook.setShown}>
          <label className="flex flex-col gap-2">
            <span className="text-caption-highlight text-on-surface-muted">
              {t('hook.text_label')}
            </span>
            <Textarea
              rows={3}
              isResizable={false}
              value={text}
              placeholder={t('hook.placeholder')}
              onValueChange={clipHook.setText}
            />
          </label>
          <HookStylePicker textStyles={textStyles} text={text} source={picture} />
        </HookSection>
        <HookSection kind="moment" isOn={clipHook.isMomentOn} onToggle={clipHook.setMomentOn}>
          <MomentPicker clipHook={clipHook} />
        </HookSection>
      </div>
    </div>
  )
}

function OpeningNote({ issue, silenceSecs }: Opening) {
  const { t, i18n } = useTranslation('collection_v2')
  if (!issue) return null
  const oneDecimal = { minimumFractionDigits: 1, maximumFractionDigits: 1 }
  const seconds = silenceSecs.toLocaleString(i18n.language, oneDecimal)
  return (
    <p className="mt-3 flex gap-2.5 rounded-field bg-info-container p-3 text-body-2 text-on-info-container">
      <Lightbulb aria-hidden className="mt-0.5 size-4 shrink-0" />
      {t(`hook.opening.${issue}`, { seconds })}
    </p>
  )
}

type HookSectionProps = {
  kind: Extract<HookKind, 'text' | 'moment'>
  isOn: boolean
  onToggle: (isOn: boolean) => void
  children: ReactNode
}

function HookSection({ kind, isOn, onToggle, children }: HookSectionProps) {
  const { t } = useTranslation('collection_v2')
  const titleId = useId()
  const section = useRef<HTMLElement>(null)
  function toggle(next: boolean): void {
    onToggle(next)
    // What opens may lie below the panel's edge.
    if (next) requestAnimationFrame(() => section.current?.scrollIntoView({ block: 'nearest' }))
  }
  return (
    <section ref={section} className="flex flex-col gap-4 py-4">
      <div className="flex items-center gap-3">
        <span className="grid size-9 shrink-0 place-items-center rounded-field bg-surface-variant">
          <HookKindIcon kind={kind} />
        </span>
        <div className="min-w-0 flex-1">
          <h3 id={titleId} className="text-body-2 font-semibold">
            {t(`hook.kinds.${kind}.label`)}
          </h3>
          <p className="text-caption text-on-surface-muted">{t(`hook.kinds.${kind}.hint`)}</p>
        </div>
        <Switch aria-labelledby={titleId} checked={isOn} onCheckedChange={toggle} />
      </div>
      {isOn && children}
    </section>
  )
}
