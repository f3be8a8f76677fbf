/*
 * Builds the context menu of one clip from its kind, its layer and what the host can open, and
 * returns an empty list when nothing applies.
 */
import {
  isHeardClip,
  isVisualClip,
  setClipEffects,
  type TimelineItem,
} from '@kavrix/editor-document'
import type { TFunction } from 'i18next'
import { EraserIcon, PaintBucketIcon, Volume2Icon } from 'lucide-react'

import type { EditorHost } from '../../host/index.ts'
import type { ContextMenuOption } from '../state/index.ts'
import { hasEffects } from './clip-marks.tsx'

export function clipMenuOptionsOf(
  host: EditorHost,
  item: TimelineItem,
  isMainLayer: boolean,
  t: TFunction<'editor'>,
): ContextMenuOption[] {
  const options: ContextMenuOption[] = []
  // Groups count as pictures here, so a group on the main layer is offered the background too.
  const isPicture = isVisualClip(item) || item.kind === 'group'
  if (isMainLayer && isPicture && host.canOpenPanel('background')) {
    options.push({
      title: t('forms.labels.background'),
      icon: <PaintBucketIcon />,
      onClick: () => host.openPanel('background'),
    })
  }
  if (isHeardClip(item) && item.audio) {
    options.push({
      title: t('forms.labels.audio'),
      icon: <Volume2Icon />,
      onClick() {
        // openPanel is given no clip, so the selection has to be set first.
        host.select({ kind: 'items', ids: [item.id] })
        host.openPanel('clip-audio')
      },
    })
  }
  if (hasEffects(item)) {
    options.push({
      title: t('effects_sidebar.remove_from_clip'),
      icon: <EraserIcon />,
      // An empty list makes hasEffects false, which removes both the badge and this option.
      onClick: () =>
        host.apply((project) => ({ project: setClipEffects(project, item.id, []), dropped: [] })),
    })
  }
  return options
}
