/*
 * Offers a grid of icons and puts the chosen one into the selected Lottie clip. The icon's file is
 * fetched through the query that also draws the tiles, its layers go into a copy of the open
 * animation, and that copy is imported as new media. Only then is the clip pointed at the new
 * asset, with the overrides that still fit. While this runs, all tiles are disabled.
 */
import { type LottieClip, mediaFromUrl, updateClip } from '@kavrix/editor-document'
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { cn, Spinner } from '../../../../design-system/index.ts'
import { editOf, type EditorHost, type SidePanelProps } from '../../../host/index.ts'
import { PanelHeader } from '../../../parts/index.ts'
import { PanelBody, PanelFrame, TILE_RING, useCloseWithout } from '../../parts/index.ts'
import { lottieEditTargets, openLottieData } from '../lottie-edit-targets.ts'
import { iconFileQuery, IconMark } from './icon-mark.tsx'
import { overridesAfterSwap, withIcon } from './swap-lottie-icon.ts'

/**
 * Each key is also the file name under `icons/`, so a new entry needs a matching JSON file. The
 * name labels the tile and is given to the imported media.
 */
const socialIconNames = {
  fb: 'Facebook',
  ig: 'Instagram',
  kick: 'Kick',
  telegram: 'Telegram',
  tt: 'TikTok',
  tw: 'Twitch',
  w: 'WhatsApp',
  web: 'Web',
  x: 'X',
  yt: 'YouTube',
}

export function LottieIconSwap({ host, onClose }: SidePanelProps) {
  const { t } = useTranslation('editor')
  const client = useQueryClient()
  const [runningKey, setRunningKey] = useState<string>()
  const clip = lottieEditTargets(host).icon
  useCloseWithout(clip, onClose)
  if (!clip) return null

  const choose = (key: string, name: string) => {
    setRunningKey(key)
    // The fetch happens inside the callback, so it counts as part of the processing reported for
    // the clip.
    const swap = async () =>
      swapLottieIcon(host, clip, await client.fetchQuery(iconFileQuery(key)), name)
    // `finally` also clears the key after a failure; otherwise the tiles would stay disabled.
    host.run(() => host.media.processing(swap, clip.id).finally(() => setRunningKey(undefined)))
  }

  return (
    <PanelFrame>
      <PanelHeader title={t('forms.labels.swap_icon')} onClose={onClose} />
      <PanelBody className="grid auto-rows-max grid-cols-3 gap-2">
        {Object.entries(socialIconNames).map(([key, name]) => (
          <button
            key={key}
            type="button"
            disabled={runningKey !== undefined}
            className={cn(
              TILE_RING,
              'relative flex aspect-square flex-col items-center justify-center gap-2 rounded-field bg-wash/6 text-caption font-medium',
            )}
            onClick={() => choose(key, name)}
          >
            <IconMark iconKey={key} />
            {name}
            {key === runningKey && (
              <span className="absolute inset-0 grid place-items-center rounded-[inherit] bg-black/55">
                <Spinner size="sm" intent="white" />
              </span>
            )}
          </button>
        ))}
      </PanelBody>
    </PanelFrame>
  )
}

/** Changes the clip as it is by the end, so that a move made meanwhile stays. */
async function swapLottieIcon(host: EditorHost, clip: LottieClip, icon: unknown, name: string) {
  const before = openLottieData(host, clip)
  if (!before) throw new Error(`Lottie ${clip.id} is not open`)
  const after = withIcon(before, icon)
  // The import takes a URL, so the animation is packed into one. Encoding is needed because JSON
  // may contain characters such as `#`, which would begin a fragment and cut the data short; it
  // becomes `%23`.
  const url = `data:application/json,${encodeURIComponent(JSON.stringify(after))}`
  const assetId = await host.media.import(mediaFromUrl(url, 'lottie', name))
  host.apply(
    editOf((project) =>
      updateClip(project, clip.id, (current) => {
        if (current.kind !== 'lottie') throw new Error(`A ${current.kind} clip is not a Lottie`)
        // Works from the current clip's overrides, not those at the click; `before` is needed to
        // read the old icon's colour.
        const overrides = overridesAfterSwap(current, before, after)
        // Taken out of the spread so that an empty result leaves the clip without the property,
        // instead of with its old list.
        const { overrides: _replaced, ...rest } = current
        return { ...rest, lottie: { assetId }, ...(overrides.length > 0 && { overrides }) }
      }),
    ),
  )
}
