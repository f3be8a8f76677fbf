/*
 * Shows the first choice of a recording: what to record and in which orientation. It keeps no
 * state of its own: the toggle and the mode buttons report to the owner, which passes the current
 * orientation back in.
 */
import { MonitorIcon, PictureInPicture2Icon, VideoIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import type { Orientation } from '../geometry/index.ts'
import type { RecordMode } from '../recorder/index.ts'
import { OrientationToggle } from '../toolbar/index.ts'
import { RecordOverlayLayout } from './record-overlay-layout.tsx'

/**
 * The label is a translation key and not always the mode's own name: 'screen_cam' is shown under
 * 'screen_and_cam'. The const assertion keeps the modes as literals, so that a click can pass one
 * straight to onChoose as a RecordMode.
 */
const RECORD_MODE_OPTIONS = [
  { mode: 'camera', label: 'camera', ModeIcon: VideoIcon },
  { mode: 'screen', label: 'screen', ModeIcon: MonitorIcon },
  { mode: 'screen_cam', label: 'screen_and_cam', ModeIcon: PictureInPicture2Icon },
] as const

type ModeScreenProps = {
  orientation: Orientation
  onOrientationChange: (orientation: Orientation) => void
  /**
   * Called by the click itself with no confirming step, so the orientation in force is whatever
   * the owner holds at that moment.
   */
  onChoose: (mode: RecordMode) => void
  onBack: () => void
}

export function ModeScreen({
  orientation,
  onOrientationChange,
  onChoose,
  onBack,
}: ModeScreenProps) {
  const { t } = useTranslation('studio', { keyPrefix: 'record_overlay' })
  return (
    <RecordOverlayLayout onBack={onBack}>
      <OrientationToggle
        className="absolute top-4 left-4"
        value={orientation}
        onValueChange={onOrientationChange}
      />
      <div className="px-6 text-center">
        <h2 className="text-display">{t('title')}</h2>
        <p className="mt-2 text-body-1 text-on-surface-muted">{t('subtitle')}</p>
      </div>
      <div className="mt-6 mb-12 flex gap-5 max-md:flex-col">
        {RECORD_MODE_OPTIONS.map(({ mode, label, ModeIcon }) => (
          <button
            key={mode}
            type="button"
            className="group focus-ring flex cursor-pointer flex-col items-center gap-3 rounded-panel text-body-1 font-semibold"
            onClick={() => onChoose(mode)}
          >
            <span className="grid h-24 w-56 place-items-center rounded-panel border border-outline bg-surface text-on-surface-muted shadow-small transition-colors group-hover:border-main group-hover:bg-main-container group-hover:text-on-main-container md:h-40">
              <ModeIcon className="size-12 stroke-[1.25]" />
            </span>
            {t(label)}
          </button>
        ))}
      </div>
    </RecordOverlayLayout>
  )
}
