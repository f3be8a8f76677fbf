/*
 * Gathers the phone camera's dialogs: bottom sheets for the countdown and the prompter's settings,
 * and a confirmation for deleting a part or leaving. The caller owns whether each one is open and
 * passes that in with its change handler. The prompter's look is the caller's too, and a moved
 * slider sends back a complete new one. Only the chosen countdown seconds are kept here.
 */
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'

import {
  BottomSheet,
  type BottomSheetProps,
  Button,
  SegmentedControl,
  Slider,
  type SliderProps,
  SliderThumb,
  SliderTrack,
  StatusDialogModal,
} from '../../../design-system/index.ts'
import { LabelledSetting } from '../prompter/index.ts'
import { LARGEST_TEXT_STEP, PROMPTER_SPEED_RANGE, type PrompterLook } from './prompter-look.ts'

type Opening = Pick<BottomSheetProps, 'open' | 'onOpenChange'>

/**
 * In seconds. The first entry is the preselected one, so the list must not be empty and its order
 * matters.
 */
const COUNTDOWN_CHOICES = [3, 5, 10]

/**
 * The visible heading is hidden from screen readers because the same title also goes to
 * BottomSheet with the other props.
 */
function Sheet({ action, children, ...sheet }: BottomSheetProps & { action?: ReactNode }) {
  return (
    <BottomSheet {...sheet} className="max-w-lg">
      <div className="flex flex-col gap-4 px-5 pb-[calc(env(safe-area-inset-bottom)+20px)]">
        <div className="flex h-9 items-center justify-between">
          <p aria-hidden className="text-headline-2">
            {sheet.title}
          </p>
          {action}
        </div>
        {children}
      </div>
    </BottomSheet>
  )
}

type CountdownTimerSheetProps = Opening & { onStart: (seconds: number) => void }

export function CountdownTimerSheet({ onStart, ...opening }: CountdownTimerSheetProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'record_chat.camera' })
  // Belongs to the component and not to the opening, so a choice of 10 is still there when the
  // sheet opens again. A fresh mount goes back to 3.
  const [seconds, setSeconds] = useState(COUNTDOWN_CHOICES[0]!)
  // The segmented control deals in strings, so the seconds go out through String and come back
  // through Number.
  return (
    <Sheet {...opening} title={t('timer_title')}>
      <SegmentedControl
        ariaLabel={t('timer_title')}
        className="w-full *:h-10"
        options={COUNTDOWN_CHOICES.map((count) => ({
          value: String(count),
          label: t('timer_seconds', { count }),
        }))}
        value={String(seconds)}
        onChange={(choice) => setSeconds(Number(choice))}
      />
      <Button
        shape="pill"
        onClick={() => {
          // Asks the sheet to close before the countdown starts, so that it does not stay over the
          // picture while the seconds run.
          opening.onOpenChange(false)
          onStart(seconds)
        }}
      >
        {t('timer_start')}
      </Button>
    </Sheet>
  )
}

type PrompterSettingsSheetProps = Opening & {
  look: PrompterLook
  onLookChange: (look: PrompterLook) => void
}

export function PrompterSettingsSheet({
  look,
  onLookChange,
  ...opening
}: PrompterSettingsSheetProps) {
  const { t, i18n } = useTranslation('workspace', { keyPrefix: 'record_chat' })
  const done = (
    <Button size="sm" variant="ghost" onClick={() => opening.onOpenChange(false)}>
      {t('tools.done')}
    </Button>
  )
  // Not modal, since the prompter stays in view behind it and takes on the new look as the sliders
  // move. The sliders work with lists of values, hence the brackets around a single one. Text
  // steps count from 0 but are shown from 1, and the speed has at least one decimal, so 2 reads as
  // 2.0 in English.
  return (
    <Sheet {...opening} isModal={false} title={t('camera.prompter_settings')} action={done}>
      <SliderSetting
        {...PROMPTER_SPEED_RANGE}
        label={t('camera.speed')}
        text={look.speed.toLocaleString(i18n.language, { minimumFractionDigits: 1 })}
        value={[look.speed]}
        onValueChange={([speed]) => onLookChange({ ...look, speed: speed! })}
      />
      <SliderSetting
        min={0}
        max={LARGEST_TEXT_STEP}
        label={t('camera.size')}
        text={String(look.textStep + 1)}
        value={[look.textStep]}
        onValueChange={([textStep]) => onLookChange({ ...look, textStep: textStep! })}
      />
    </Sheet>
  )
}

function SliderSetting({ label, text, ...slider }: SliderProps & { label: string; text: string }) {
  return (
    <LabelledSetting label={label} value={text}>
      <Slider shape="rounded" aria-label={label} {...slider}>
        <SliderTrack />
        <SliderThumb />
      </Slider>
    </LabelledSetting>
  )
}

/**
 * The subject is also the start of the translation keys: remove leads to remove_title, remove_body
 * and remove_confirm. A new subject needs all three texts.
 */
type ConfirmationProps = Opening & { subject: 'remove' | 'leave'; onConfirm: () => void }

export function CameraConfirmation({ subject, onConfirm, ...opening }: ConfirmationProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'record_chat.camera' })
  return (
    <StatusDialogModal
      {...opening}
      status="danger"
      title={t(`${subject}_title`)}
      description={t(`${subject}_body`)}
      cancelLabel={t('cancel')}
      closeLabel={t('cancel')}
      confirmLabel={t(`${subject}_confirm`)}
      onConfirm={() => {
        // Closing is handled here, ahead of the action, so callers pass only the action itself.
        opening.onOpenChange(false)
        onConfirm()
      }}
    />
  )
}
