/*
 * Offers screen sharing and, while a screen is shared, the choice of how camera and screen are
 * arranged. The session holds all state: the switch reflects whether screen.stream exists, and the
 * radio group reads and sets session.layout. Both are locked while the session is rolling, so the
 * arrangement can't be changed from here in the middle of a recording.
 */
import { Radio } from '@base-ui/react/radio'
import { RadioGroup } from '@base-ui/react/radio-group'
import { CheckIcon, MonitorUpIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { cn, Switch } from '../../../design-system/index.ts'
import type { ProposalLayout, ProposalRecorder } from '../../capture/index.ts'

/**
 * Sets the order of the choices on screen. Each name is also a translation key under layouts and a
 * key of CAMERA_BLOCKS, so a new layout needs an entry in all three.
 */
const PROPOSAL_LAYOUT_ORDER = ['split', 'bubble', 'camera'] as const

/**
 * Where the camera sits in the thumbnail; the rest stands for the screen. The percentages refer to
 * the thumbnail: the bubble's 29% on the left and 42% width leave 29% on the right, which centres
 * it.
 */
const CAMERA_BLOCKS = {
  split: 'inset-x-0 bottom-0 h-1/2',
  bubble: 'bottom-[6%] left-[29%] aspect-square w-[42%] rounded-full',
  camera: 'inset-0',
}

export function ScreenShareOptions({ session }: { session: ProposalRecorder }) {
  const { t } = useTranslation('proposal_studio', { keyPrefix: 'record.options' })
  const { screen, isRolling } = session
  // Where sharing isn't supported the whole card disappears, rather than showing a switch that
  // can't work.
  if (!screen.isSupported) return null
  return (
    <div className="flex flex-col gap-4 rounded-panel border border-outline bg-surface p-4">
      <div className="flex items-center gap-3">
        <span className="grid size-8 place-items-center rounded-full bg-main-container text-main">
          <MonitorUpIcon className="size-4" />
        </span>
        <span className="flex-1 text-body-2 font-semibold">{t('share_screen')}</span>
        <Switch
          size="sm"
          aria-label={t('share_screen')}
          checked={screen.stream !== undefined}
          disabled={isRolling}
          onCheckedChange={session.shareScreen}
        />
      </div>
      {screen.stream && (
        <RadioGroup<ProposalLayout>
          aria-label={t('layout')}
          value={session.layout}
          onValueChange={(layout) => session.setLayout(layout)}
          disabled={isRolling}
          className="grid grid-cols-3 gap-2"
        >
          {PROPOSAL_LAYOUT_ORDER.map((layout) => (
            <Radio.Root
              key={layout}
              value={layout}
              className="focus-ring relative flex cursor-pointer flex-col items-center gap-2 rounded-extra-large border-2 border-outline px-1 pt-3 pb-2 text-center text-caption font-medium transition-colors hover:bg-surface-hovered data-checked:border-main data-disabled:cursor-not-allowed data-disabled:opacity-dim-3"
            >
              <StudioLayoutThumbnail layout={layout} />
              {t(`layouts.${layout}`)}
              <Radio.Indicator className="absolute -top-1.5 -right-1.5 grid size-4.5 place-items-center rounded-full bg-main text-on-main">
                <CheckIcon className="size-3 stroke-3" />
              </Radio.Indicator>
            </Radio.Root>
          ))}
        </RadioGroup>
      )}
    </div>
  )
}

/**
 * A small upright frame that clips its content. The camera block is positioned absolutely, so it
 * depends on the frame being relative.
 */
function StudioLayoutThumbnail({ layout }: { layout: ProposalLayout }) {
  return (
    <span className="relative h-16 w-9 overflow-hidden rounded-medium bg-main/30">
      <span className={cn('absolute bg-outline-high', CAMERA_BLOCKS[layout])} />
    </span>
  )
}
