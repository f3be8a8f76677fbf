/*
 * Lets the user choose the outline of the camera picture and how far its corners are rounded. The
 * current choice, the live stream and the take phase come from the session, and changes go back
 * through updateSettings, so no copy is kept here. The previews all show the same stream, each cut
 * to its own shape with the current radius, so moving the slider redraws them together. Both
 * controls are locked while the phase is anything but idle.
 */
import { CircleIcon, SquareIcon } from 'lucide-react'
import { useId } from 'react'
import { useTranslation } from 'react-i18next'

import { Slider, SliderThumb, SliderTrack } from '../../../design-system/index.ts'
import {
  cameraCornerRadius,
  cameraShapeAspects,
  CameraVideo,
} from '../../../features/capture/index.ts'
import { useVoiceOverState, type VoiceOverSession } from '../session/index.ts'

/**
 * Widths in CSS pixels, in the order the choices appear. Each name must also be a key of
 * cameraShapeAspects, which gives the height, and a translation key under shapes.
 */
const PREVIEW_WIDTHS = [
  ['square', 58],
  ['standard', 84],
  ['landscape', 84],
] as const
/**
 * Top of the slider, equal to the highest cameraRadius the stored settings accept. The label shows
 * twice the radius: 6 reads as 12%, while 50 shows a word in place of 100%.
 */
const ROUND = 50

export function CameraShapePicker({ session }: { session: VoiceOverSession }) {
  const { t } = useTranslation('editor', { keyPrefix: 'voice_over_panel.camera' })
  // One id serves two ends: it ties the heading to the group, and as the shared name of the radios
  // it makes the browser treat them as a single choice.
  const group = useId()
  const settings = useVoiceOverState(session, (state) => state.settings)
  const camera = useVoiceOverState(session, (state) => state.cameraStream)
  const isBusy = useVoiceOverState(session, (state) => state.phase !== 'idle')
  const { cameraRadius } = settings
  return (
    <div className="mt-1 flex flex-col gap-2 text-caption">
      <p id={group} className="font-semibold">
        {t('shape')}
      </p>
      <div role="radiogroup" aria-labelledby={group} className="grid grid-cols-3 gap-1">
        {PREVIEW_WIDTHS.map(([cameraShape, width]) => {
          const height = width / cameraShapeAspects[cameraShape]
          // The stored radius is relative, so it has to be worked out again for the size of each
          // preview.
          const borderRadius = cameraCornerRadius(width, height, { cameraShape, cameraRadius })
          return (
            <label
              key={cameraShape}
              className="relative flex flex-col items-center gap-1 rounded-field py-1.5 font-medium text-on-surface-muted ring-main transition-colors ring-inset hover:bg-wash/5 has-checked:bg-main-container has-checked:text-on-main-container has-focus-visible:ring-2 has-disabled:opacity-dim-3"
            >
              <input
                type="radio"
                name={group}
                className="absolute inset-0 z-1 appearance-none outline-none enabled:cursor-pointer"
                checked={settings.cameraShape === cameraShape}
                disabled={isBusy}
                onChange={() => session.updateSettings({ cameraShape })}
              />
              <span className="grid h-14.5 place-items-center">
                <CameraVideo
                  stream={camera}
                  className="bg-black object-[50%_35%]"
                  style={{ width, height, borderRadius }}
                />
              </span>
              {t(`shapes.${cameraShape}`)}
            </label>
          )
        })}
      </div>
      <p className="mt-2 flex justify-between">
        <span className="font-semibold">{t('radius')}</span>
        <span className="text-on-surface-muted tabular-nums">
          {cameraRadius >= ROUND ? t('round') : `${cameraRadius * 2}%`}
        </span>
      </p>
      <div className="flex items-center gap-3 text-on-surface-muted [&>svg]:size-4 [&>svg]:shrink-0">
        <SquareIcon />
        <Slider
          aria-label={t('radius')}
          shape="rounded"
          min={0}
          max={ROUND}
          step={1}
          value={[cameraRadius]}
          disabled={isBusy}
          onValueChange={([next = cameraRadius]) => session.updateSettings({ cameraRadius: next })}
        >
          <SliderTrack />
          <SliderThumb />
        </Slider>
        <CircleIcon />
      </div>
      <p className="mt-1 text-on-surface-muted">{t('drag')}</p>
    </div>
  )
}
