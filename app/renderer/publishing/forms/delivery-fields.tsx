/*
 * Form parts that settle how a post is rendered and when it goes out. They hold no state of their
 * own: each reads the PublishForm it is given and writes back through that form's functions, so
 * sibling fields and the submit button see the same values. The limits notice sits under the
 * schedule row, and its button calls the same scheduleAt as the date picker.
 */
import { useTranslation } from 'react-i18next'

import { DateTimePicker } from '../../design-system/date-time-picker/index.ts'
import { AlertBanner, Button, Checkbox, Select } from '../../design-system/index.ts'
import { useAppLocale } from '../../foundation/locale/index.ts'
import { formatDateTime } from '../publications/index.ts'
import { fpsLabel, qualityLabel } from '../renders/index.ts'
import { FieldPair, PublishFormField } from './publish-fields.tsx'
import type { PublishForm } from './use-publish-form.ts'

export function RenderSettingsFields({
  form: { capabilities, settings, setSettings },
}: {
  form: PublishForm
}) {
  const { t } = useTranslation('editor', { keyPrefix: 'export_form' })
  // Each name serves as the key into settings, the key into capabilities.max and the start of the
  // label's translation key, so a new row needs all of these. An option above the maximum stays
  // listed but disabled: with a maximum of 30, 30 can be picked and 60 cannot. Select deals in
  // strings, hence String on the way in and Number on the way back.
  const fields = [
    ['quality', capabilities.qualityOptions, qualityLabel],
    ['fps', capabilities.fpsOptions, fpsLabel],
  ] as const
  return (
    <FieldPair>
      {fields.map(([name, options, labelOf]) => (
        <PublishFormField key={name} label={t(`${name}_label`)}>
          <Select
            items={options.map((option) => ({
              value: String(option),
              label: labelOf(option),
              disabled: option > capabilities.max[name],
            }))}
            value={String(settings[name])}
            onChange={(value) => setSettings({ ...settings, [name]: Number(value) })}
          />
        </PublishFormField>
      ))}
    </FieldPair>
  )
}

/** When the post goes out, and what the platform's limits say to that. */
export function ScheduleFields({ form }: { form: PublishForm }) {
  const { t } = useTranslation('editor', { keyPrefix: 'export_form' })
  const { isScheduling, toggleScheduling, scheduledDate, scheduleAt, isPast } = form.schedule
  return (
    <>
      <div className="flex flex-wrap items-center justify-between gap-x-4 gap-y-1.5 rounded-extra-large border border-outline py-2 pr-2 pl-3">
        <label className="flex flex-1 cursor-pointer items-center gap-3 self-stretch text-body-2 font-medium">
          <Checkbox checked={isScheduling} onCheckedChange={toggleScheduling} />
          {t('program_label')}
        </label>
        <DateTimePicker
          value={scheduledDate}
          onChange={scheduleAt}
          disabled={!isScheduling}
          aria-invalid={isPast}
          aria-label={t('schedule_time_label')}
          placeholder={t('schedule_placeholder')}
          hoursLabel={t('schedule_hours_label')}
          minutesLabel={t('schedule_minutes_label')}
          className="w-64"
        />
        {isPast && (
          <p role="alert" className="w-full pr-1 text-right text-caption text-error">
            {t('validation_date_past')}
          </p>
        )}
      </div>
      <PublicationLimitsNotice form={form} />
    </>
  )
}

function PublicationLimitsNotice({ form: { limits, schedule } }: { form: PublishForm }) {
  const { t } = useTranslation('editor', { keyPrefix: 'export_form.limits' })
  const locale = useAppLocale()
  // Past this return and the next one the limit is both exceeded and blocking, and only then are
  // the platform and the next free date read.
  if (!limits?.exceeded) return null
  if (!limits.blocking) return <AlertBanner intent="alert">{t('youtube_warning')}</AlertBanner>
  const { platform, limit, nextAvailableAt } = limits
  // Formatted once, so the message and the button name the same moment; the click passes on the
  // raw nextAvailableAt, not this text.
  const date = formatDateTime(nextAvailableAt, locale)
  return (
    <AlertBanner intent="danger" ref={scrollIntoView}>
      <div>
        <p>{t(platform === 'TIKTOK' ? 'tiktok_blocked' : 'instagram_blocked', { limit, date })}</p>
        <Button
          variant="tinted"
          intent="basic"
          size="sm"
          className="mt-2"
          onClick={() => schedule.scheduleAt(nextAvailableAt)}
        >
          {t('use_next_available', { date })}
        </Button>
      </div>
    </AlertBanner>
  )
}

/** For what explains a disabled button, or has just opened, below the fields in view. */
export function scrollIntoView(element: HTMLElement | null): void {
  // React calls a ref with the element on mount and with null on removal, hence the optional call.
  // As a module-level function it keeps its identity, so later renders do not scroll again, and
  // "nearest" leaves an element already in view where it is.
  element?.scrollIntoView({ block: 'nearest' })
}
