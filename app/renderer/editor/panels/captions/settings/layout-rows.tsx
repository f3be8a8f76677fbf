/*
 * Draws the layout limits and the entry animations for words and lines. Number fields write single
 * layout values, while the animation selects rebuild the caption's whole animation list. Both
 * kinds of edit go to the styling's target.
 */
import type { CaptionLayout } from '@kavrix/editor-document'
import { CAPTION_ENTRY_NAMES, convertCaptionAnimations } from '@kavrix/project-import'
import { useTranslation } from 'react-i18next'

import { Select } from '../../../../design-system/index.ts'
import { captionSettingsEdit, setCaptionSetting } from '../../../captions/index.ts'
import { editOf } from '../../../host/index.ts'
import { NumberField } from '../../../inspector/index.ts'
import type { CaptionStyling } from '../caption-styling.ts'

/**
 * Line and word limits must be whole numbers from 1 up: 0 and 2.5 are refused.
 */
const isCount = (value: number) => Number.isInteger(value) && value >= 1

export function LayoutRows(styling: CaptionStyling) {
  const { host, target, settings } = styling
  const { t } = useTranslation('native-editor', { keyPrefix: 'caption_layout' })
  // Takes just the changed values. The width is stored as a fraction and edited in percent, so 0.8
  // shows as 80 and an entry of 90 is saved as 0.9.
  const layoutEdit = (values: Partial<CaptionLayout>) =>
    captionSettingsEdit(target, 'layout', values)
  return (
    <div className="grid grid-cols-2 items-end gap-x-2 gap-y-3">
      <NumberField
        host={host}
        label={t('max_lines')}
        value={settings.layout.maxLines}
        isValid={isCount}
        edit={(maxLines) => layoutEdit({ maxLines })}
      />
      <NumberField
        host={host}
        label={t('max_words_per_line')}
        value={settings.layout.maxWordsPerLine}
        isValid={isCount}
        edit={(maxWordsPerLine) => layoutEdit({ maxWordsPerLine })}
      />
      <NumberField
        host={host}
        label={t('max_width')}
        unit="%"
        value={settings.layout.maxWidth * 100}
        isValid={(percent) => percent > 0}
        edit={(percent) => layoutEdit({ maxWidth: percent / 100 })}
      />
      <EntryAnimationSelect {...styling} trigger="word" />
      <EntryAnimationSelect {...styling} trigger="line" />
    </div>
  )
}

type EntryAnimationSelectProps = CaptionStyling & { trigger: 'word' | 'line' }

function EntryAnimationSelect({ settings, target, apply, trigger }: EntryAnimationSelectProps) {
  const { t } = useTranslation('native-editor', { keyPrefix: 'caption_layout' })
  const { animations = [] } = settings
  // Only entry animations count here; a trigger without one reads as 'none'.
  const nameOf = (wanted: typeof trigger) =>
    animations.find((each) => each.phase === 'in' && each.trigger === wanted)?.presetId ?? 'none'

  const editFor = (name: string) =>
    editOf((project) => {
      // Both triggers go into the conversion because its result replaces the stored list; leaving
      // one out would drop that animation.
      const inForce = { wordAnimation: nameOf('word'), lineAnimation: nameOf('line') }
      // The computed key overrides one of the two. Choosing 'pop' for lines while words have none
      // gives wordAnimation 'none' and lineAnimation 'pop'.
      const config = { ...inForce, [`${trigger}Animation`]: name }
      const { animations: entries, issues } = convertCaptionAnimations(config, 'config')
      // Thrown before the setting is written, so a name that cannot be converted changes nothing.
      if (issues.length > 0) throw new Error(issues.map(({ message }) => message).join('; '))
      // The conversion is given entry names only, so loops are carried over by hand and put after
      // the entries: 'pop' with an existing 'wave' loop gives pop, then wave.
      const loops = animations.filter(({ phase }) => phase === 'loop')
      return setCaptionSetting(project, target, 'animations', [...entries, ...loops])
    })

  const label = t(`${trigger}_animation`)
  return (
    <div className="col-span-full flex flex-col gap-1">
      <span className="text-caption text-on-surface-muted">{label}</span>
      <Select<string>
        aria-label={label}
        className="h-8 text-body-2"
        items={CAPTION_ENTRY_NAMES.map((value) => ({ value, label: t(`animations.${value}`) }))}
        value={nameOf(trigger)}
        onChange={(name) => apply(editFor(name))}
      />
    </div>
  )
}
