/*
 * Splits the listed results into up to three groups, namely edited results, clips of the current
 * set and earlier clips, and draws them one below the other. One renderCard serves all the groups,
 * so picking and row actions work alike in each. Only the folding is kept here; selection, search
 * and sort order are read from the screen, and the rows and their actions come from the list.
 */
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { CompactButton } from '../../design-system/index.ts'
import type { CollectionResult } from '../../features/collection-results/index.ts'
import { GroupToggle, ResultCard, ResultRows } from '../cards/index.ts'
import type { CollectionScreen } from '../screen/index.ts'
import type { ResultsList } from './use-results-list.ts'

/**
 * The keys also define GroupKind, so a new group needs a marker here, an entry in the closed state
 * and a label in the translations.
 */
const RESULT_GROUP_MARKERS = { edited: 'bg-main', clips: 'bg-alert', earlier: 'bg-outline' }

type GroupKind = keyof typeof RESULT_GROUP_MARKERS

const isOfSet = ({ isEarlier }: CollectionResult): boolean => !isEarlier

type ResultGroupsProps = { screen: CollectionScreen; list: ResultsList; onPicked?: () => void }

export function ResultGroups({ screen, list, onPicked }: ResultGroupsProps) {
  // Kept by kind and above the groups, so one that vanishes during a search and returns is found
  // as it was left.
  const [closed, setClosed] = useState({ edited: false, clips: false, earlier: false })
  const selectedId = screen.selected?.id
  const earlier = list.clips.filter(({ isEarlier }) => isEarlier)
  const clips = list.clips.filter(isOfSet)
  // Counted over list.allClips, not over the rows drawn. Two clips titled Intro both show their
  // shape; an edited result is looked up in the same map but doesn't count itself.
  const namesakes = Map.groupBy(list.allClips, ({ title }) => title)
  const renderCard = (result: CollectionResult) => (
    <ResultCard
      result={result}
      isSelected={result.id === selectedId}
      showsShape={(namesakes.get(result.title)?.length ?? 0) > 1}
      showsMinute={screen.clipSort === 'video' && result.kind === 'clip'}
      actions={list.actionsOf(result)}
      onAction={(action) => list.handleRowAction(result, action)}
      onSelect={() => {
        // The screen is told first, so whatever onPicked does comes after the selection was
        // requested.
        screen.select(result.id)
        onPicked?.()
      }}
    />
  )
  // A header is needed once there is something to tell apart: edited results on a screen that
  // offers clips, or any earlier clips. Edited results alone, where no clips are offered, stand
  // without one.
  const groupOf = (kind: GroupKind) => ({
    kind,
    hasHeader: (list.edited.length > 0 && screen.offersClips) || earlier.length > 0,
    isOpen: !closed[kind],
    onToggle: () => setClosed({ ...closed, [kind]: !closed[kind] }),
  })
  // Clips that a search has left out are not clips that could not be found.
  const isLeftOut = list.allClips.length === 0 && screen.search.trim() !== ''
  // With no clips at all the group is still drawn to hold the empty state, unless a search
  // explains the gap. With 0 current and 2 earlier clips it is left out.
  const listsClips = clips.length > 0 || (earlier.length === 0 && !isLeftOut)
  return (
    <>
      {list.edited.length > 0 && (
        <ResultGroup {...groupOf('edited')} count={list.edited.length}>
          <ResultRows results={list.edited} selectedId={selectedId} renderCard={renderCard} />
        </ResultGroup>
      )}
      {screen.offersClips && listsClips && (
        <ResultGroup {...groupOf('clips')} count={list.allClips.filter(isOfSet).length}>
          {clips.length > 0 ? (
            <ResultRows results={clips} selectedId={selectedId} renderCard={renderCard} />
          ) : (
            <NoClipsState onCreate={list.createClip} />
          )}
        </ResultGroup>
      )}
      {earlier.length > 0 && (
        <ResultGroup {...groupOf('earlier')} count={earlier.length}>
          <ResultRows results={earlier} selectedId={selectedId} renderCard={renderCard} />
        </ResultGroup>
      )}
    </>
  )
}

type ResultGroupProps = {
  kind: GroupKind
  /**
   * For clips this is the number of the set in allClips, so it may differ from the rows drawn; the
   * other two groups count their rows.
   */
  count: number
  isOpen: boolean
  hasHeader: boolean
  onToggle: () => void
  children: ReactNode
}

/**
 * Without a header the children are shown even if isOpen is false, because there would be no
 * toggle to open them again.
 */
function ResultGroup({ kind, count, hasHeader, children, ...toggle }: ResultGroupProps) {
  const { t } = useTranslation('collection_v2')
  const label = t(`results.group.${kind}`, { count })
  return (
    <section aria-label={label}>
      {hasHeader && (
        <GroupToggle label={label} markerClassName={RESULT_GROUP_MARKERS[kind]} {...toggle} />
      )}
      {(toggle.isOpen || !hasHeader) && children}
    </section>
  )
}

/**
 * Without onCreate the button stays in place but is disabled.
 */
function NoClipsState({ onCreate }: { onCreate: (() => void) | undefined }) {
  const { t } = useTranslation('collection_v2', { keyPrefix: 'results' })
  return (
    <div className="flex flex-col items-center gap-1 rounded-extra-large border border-dashed border-outline-field p-5 text-center">
      <p className="text-body-2 font-semibold">{t('no_clips_title')}</p>
      <p className="text-caption text-on-surface-muted">{t('no_clips_hint')}</p>
      <CompactButton className="mt-3" disabled={!onCreate} onClick={onCreate}>
        {t('create_clip')}
      </CompactButton>
    </div>
  )
}
