/*
 * Offers the settings of the teleprompter: whether it is shown, its speed and its text size.
 * Nothing is kept here: the switch and the speed write to the session, the size goes to the
 * parent, and the new values come back as props. The speed and size rows share one frame,
 * `LabelledSetting`.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import {
  Button,
  SegmentedControl,
  Slider,
  SliderThumb,
  SliderTrack,
  Switch,
} from '../../../design-system/index.ts'
import { PACE_RANGE, type ProposalRecorder, RECOMMENDED_WPM } from '../../capture/index.ts'
import { PROMPTER_SIZES, type PrompterSize } from './teleprompter-overlay.tsx'

type PrompterSettingsPanelProps = {
  session: ProposalRecorder
  size: PrompterSize
  onSizeChange: (size: PrompterSize) => void
}

/**
 * The switch says shown where the session's setter expects hidden, hence the negation. Hiding the
 * prompter locks the size but leaves the speed open.
 */
export function PrompterSettingsPanel({ session, size, onSizeChange }: PrompterSettingsPanelProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'record_chat.prompter' })
  return (
    <div className="flex flex-col gap-4 rounded-panel border border-outline bg-surface p-4">
      <div className="flex items-center justify-between gap-3 text-body-2 font-semibold">
        {t('show')}
        <Switch
          aria-label={t('show')}
          checked={session.hasPrompter}
          onCheckedChange={(isShown) => session.setIsPrompterHidden(!isShown)}
        />
      </div>
      <PrompterSpeedControl session={session} />
      <LabelledSetting label={t('size')}>
        <SegmentedControl
          ariaLabel={t('size')}
          className="w-full"
          options={PROMPTER_SIZES.map((value) => ({ value, label: t(value) }))}
          value={size}
          onChange={onSizeChange}
          disabled={!session.hasPrompter}
        />
      </LabelledSetting>
    </div>
  )
}

/**
 * Slider and button both go through `onWpmChange` and are locked together while the session is
 * rolling. The slider deals in arrays with one entry per thumb, so the pace is wrapped on the way
 * in and unpacked on the way out; a missing entry falls back on the recommended pace.
 */
function PrompterSpeedControl({ session }: { session: ProposalRecorder }) {
  const { t } = useTranslation('workspace', { keyPrefix: 'record_chat.prompter' })
  const { wpm, onWpmChange, isRolling } = session
  return (
    <LabelledSetting label={t('speed')} value={t('wpm', { wpm })}>
      <div className="flex flex-col items-center">
        <Slider
          {...PACE_RANGE}
          shape="rounded"
          aria-label={t('speed')}
          value={[wpm]}
          disabled={isRolling}
          onValueChange={([next]) => onWpmChange(next ?? RECOMMENDED_WPM)}
        >
          <SliderTrack />
          <SliderThumb />
        </Slider>
        <span className="h-1.5 w-px bg-outline-high" />
        <Button
          variant="link"
          size="sm"
          className="h-6 text-caption"
          disabled={isRolling}
          onClick={() => onWpmChange(RECOMMENDED_WPM)}
        >
          {t('recommended', { wpm: RECOMMENDED_WPM })}
        </Button>
      </div>
    </LabelledSetting>
  )
}

type LabelledSettingProps = { label: string; value?: string; children: ReactNode }

/**
 * The label is plain text that is not tied to the control, so a control placed here needs an
 * accessible name of its own. Without a `value` the right side stays empty.
 */
export function LabelledSetting({ label, value, children }: LabelledSettingProps) {
  return (
    <div className="flex flex-col gap-2">
      <div className="flex items-baseline justify-between gap-3 text-body-2">
        <span className="font-semibold">{label}</span>
        <span className="text-on-surface-muted tabular-nums">{value}</span>
      </div>
      {children}
    </div>
  )
}
