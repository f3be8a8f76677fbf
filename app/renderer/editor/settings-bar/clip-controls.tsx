/*
 * Supplies the settings bar's controls for corner radius, opacity, background and audio. The
 * radius and opacity controls derive their target from the selection and render nothing without
 * one. Their sliders work in whole numbers, while the edits convert back to the fractions kept in
 * the document. The helpers for a single framed clip and its edits are shared with the stroke
 * control.
 */
import {
  type FramedClip,
  isFramedClip,
  setClipFraming,
  setClipOpacity,
  type TimelineItem,
} from '@kavrix/editor-document'
import { PaintBucketIcon, SquareRoundCornerIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import {
  selectedCaptionSettings,
  setCaptionSetting,
  useCaptionGeneration,
} from '../captions/index.ts'
import { editOf, type EditorHost } from '../host/index.ts'
import { SettingsPopoverButton, SliderField, ToolbarButton } from '../inspector/index.ts'
import { AudioPopoverButton } from '../panels/clip/index.ts'

export type BarControlProps = { host: EditorHost; items: readonly TimelineItem[] }

export function singleFramedClip(items: readonly TimelineItem[]): FramedClip | undefined {
  const [item] = items
  // An empty selection and one of several items both give undefined, so callers need a single
  // check.
  return items.length === 1 && isFramedClip(item) ? item : undefined
}

/**
 * Fixes the clip first and takes the fields later, so a control can build a new edit for each
 * slider value.
 */
export function framingEdit(clipId: string) {
  return (fields: Parameters<typeof setClipFraming>[2]) =>
    editOf((project) => setClipFraming(project, clipId, fields))
}

export function RadiusControl({ host, items }: BarControlProps) {
  const { t } = useTranslation('editor')
  const clip = singleFramedClip(items)
  if (!clip) return null
  const label = t('forms.labels.radius')
  return (
    <SettingsPopoverButton label={label} icon={<SquareRoundCornerIcon />}>
      <SliderField
        host={host}
        label={label}
        value={Math.round((clip.cornerRadius?.[0] ?? 0) * 200)}
        edit={(value) => {
          // A radius of 0.25 shows as 50, and 50 is written back as 0.25 on all four corners. The
          // slider shows the first corner only. At 0 the field is set to undefined instead of four
          // zeros.
          const radius = value / 200
          return framingEdit(clip.id)({
            cornerRadius: value === 0 ? undefined : [radius, radius, radius, radius],
          })
        }}
      />
    </SettingsPopoverButton>
  )
}

function useOpacityTarget({ host, items }: BarControlProps) {
  // Selected captions take precedence over items. The hook sits in this first line because it must
  // run on every render, ahead of the early returns.
  const captions = selectedCaptionSettings(host, useCaptionGeneration().applyToAll)
  if (captions) {
    return {
      opacity: captions.settings.opacity,
      edit: (opacity: number) =>
        editOf((project) => setCaptionSetting(project, captions.target, 'opacity', opacity)),
    }
  }
  const [item] = items
  // Several items, or a single audio or effect item, offer no opacity to edit.
  if (!item || items.length > 1 || item.kind === 'audio' || item.kind === 'effect') return undefined
  return {
    opacity: item.opacity,
    edit: (opacity: number) => editOf((project) => setClipOpacity(project, item.id, opacity)),
  }
}

export function OpacityControl(props: BarControlProps) {
  const { t } = useTranslation('editor')
  // An item without an opacity counts as 1 and shows as 100; moving the slider to 40 writes 0.4.
  const target = useOpacityTarget(props)
  if (!target) return null
  const label = t('forms.visual_settings.opacity')
  return (
    <SettingsPopoverButton label={label} icon={<CheckeredIcon />}>
      <SliderField
        host={props.host}
        label={label}
        value={Math.round((target.opacity ?? 1) * 100)}
        edit={(percent) => target.edit(percent / 100)}
      />
    </SettingsPopoverButton>
  )
}

/**
 * Each path is one column of the chequerboard, and the columns fade from left to right.
 */
function CheckeredIcon() {
  return (
    <svg aria-hidden viewBox="0 0 16 16" fill="currentColor">
      <path d="M2 2h3v3H2zM2 8h3v3H2z" />
      <path d="M5 5h3v3H5zM5 11h3v3H5z" opacity=".75" />
      <path d="M8 2h3v3H8zM8 8h3v3H8z" opacity=".5" />
      <path d="M11 5h3v3h-3zM11 11h3v3h-3z" opacity=".28" />
    </svg>
  )
}

export function BackgroundButton({ host }: BarControlProps) {
  const { t } = useTranslation('editor')
  return (
    <ToolbarButton onClick={() => host.run(() => host.openPanel('background'))}>
      <PaintBucketIcon />
      {t('forms.labels.background')}
    </ToolbarButton>
  )
}

export function AudioEntryControl({ host, items: [item] }: BarControlProps) {
  // The key remounts the button when another clip is selected, so state held inside it does not
  // carry over.
  return item && <AudioPopoverButton key={item.id} host={host} clipId={item.id} />
}
