/*
 * Shows a button that opens a menu of clips which can be put behind another one. The caller works
 * out the candidates and gets the chosen one back through onChoose; nothing is kept here.
 * Candidates come in up to three named groups, each with title, length and film names.
 */
import { PlusIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import {
  cn,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuLabel,
  DropdownMenuTrigger,
} from '../../../design-system/index.ts'
import type { ForeseenResult } from '../../../foundation/api/index.ts'
import type { Joinable } from './chosen-behind.ts'
import { lengthTextOf } from './result-length.ts'
import type { FilmNames } from './use-film-names.ts'

/**
 * joinable holds the candidates, already sorted into planned, finished and other moments. isHidden
 * hides the button but keeps its room, so that nothing beside it jumps.
 */
type ClipBehindProps = {
  title: string
  joinable: Joinable
  filmNames: FilmNames
  isHidden?: boolean
  onChoose: (next: ForeseenResult) => void
}

/** What may be put behind a clip, in a menu */
export function ClipBehind({ title, joinable, filmNames, isHidden, onChoose }: ClipBehindProps) {
  const { t } = useTranslation('assistant')
  // Planned clips come first and so get the focus when the menu is opened by keyboard. Empty
  // groups are dropped, for no heading to stand alone.
  const groups = [
    { name: t('brief.clips.moments'), clips: joinable.planned },
    { name: t('brief.clips.title'), clips: joinable.finished },
    { name: t('brief.clips.behind.moments'), clips: joinable.moments },
  ].filter(({ clips }) => clips.length > 0)
  // Without any candidate there is no button either, rather than one that opens an empty menu.
  if (groups.length === 0) return null
  // Names the clip, as several of these buttons can be on a page. An empty title falls back to the
  // text for untitled ones.
  const name = t('brief.clips.behind.label', { title: title || t('result.untitled') })
  // The visible heading is hidden from screen readers because the group already carries the same
  // name. A missing length or film name is filtered out, so no dot is left without a neighbour.
  return (
    <DropdownMenu>
      <DropdownMenuTrigger
        aria-label={name}
        title={name}
        className={cn(
          'focus-ring flex h-7 shrink-0 items-center gap-1 rounded-large px-1.5 text-caption text-on-surface-muted transition-colors hover:text-on-surface data-popup-open:text-on-surface',
          isHidden && 'invisible',
        )}
      >
        <PlusIcon aria-hidden className="size-3.5" />
        {t('brief.clips.behind.open')}
      </DropdownMenuTrigger>
      <DropdownMenuContent className="max-h-[min(24rem,var(--available-height))] w-88 max-w-[calc(100vw-2rem)]">
        {groups.map((group) => (
          <div key={group.name} role="group" aria-label={group.name}>
            <DropdownMenuLabel aria-hidden>{group.name}</DropdownMenuLabel>
            {group.clips.map((clip) => (
              <DropdownMenuItem key={clip.id} onSelect={() => onChoose(clip)}>
                <span className="min-w-0 flex-1 truncate">
                  {clip.title || t('result.untitled')}
                </span>
                <span className="max-w-2/5 truncate text-caption text-on-surface-muted tabular-nums">
                  {[lengthTextOf(clip), filmNames(clip.parts.map(({ mediaId }) => mediaId))]
                    .filter(Boolean)
                    .join(' · ')}
                </span>
              </DropdownMenuItem>
            ))}
          </div>
        ))}
      </DropdownMenuContent>
    </DropdownMenu>
  )
}
