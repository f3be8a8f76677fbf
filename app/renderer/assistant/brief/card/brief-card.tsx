import { useTranslation } from 'react-i18next'

import { useIsTurnActive } from '../../../features/conversations/index.ts'
import {
  type AgentBrief,
  type BriefEstimate,
  type Conversation,
  doesAnything,
  type SavedStyle,
  setsIn,
} from '../../../foundation/api/index.ts'
import { Fold, THREAD_CARD } from '../../cards/index.ts'
import { BriefClips, withoutIdleClips } from '../clips/index.ts'
import {
  briefLevelOf,
  editedBriefOf,
  isBriefDraftChanged,
  takesPriorProject,
  useBriefDraft,
} from '../draft/index.ts'
import { chosenLevelOf, useBriefEstimates } from '../estimates/index.ts'
import { usePriorProject } from '../prior/index.ts'
import { BriefBody } from './brief-body.tsx'
import { BriefFooter } from './brief-footer.tsx'
import { BriefHeader } from './brief-header.tsx'
import { PlanAnswers, PlanSteps } from './plan-steps.tsx'
import { useBriefStart } from './use-brief-start.ts'

type BriefCardProps = {
  brief: AgentBrief
  estimate?: BriefEstimate | null
  savedStyle?: SavedStyle | null
  thread: Conversation
  messageId?: string | null
  isOpen: boolean
  startedRunId?: string | null
  /** With other clips than were proposed */
  chosen?: AgentBrief
  onChoose: (brief: AgentBrief) => void
}

function hasEarlierBrief({ messages = [] }: Conversation, messageId: string): boolean {
  const position = messages.findIndex((message) => message.messageId === messageId)
  return messages
    .slice(0, Math.max(0, position))
    .some(({ parts }) => parts.some(({ type }) => type === 'brief'))
}

export function BriefCard({
  brief: proposed,
  estimate,
  savedStyle = null,
  thread,
  messageId,
  isOpen,
  startedRunId,
  chosen,
  onChoose,
}: BriefCardProps) {
  const { t } = useTranslation('assistant')
  const { conversationId, resources = [] } = thread
  const brief = chosen ? withoutIdleClips(chosen, proposed, thread.projects) : proposed
  const isTurnActive = useIsTurnActive(conversationId)
  const { prior, projects, isResolving } = usePriorProject(
    conversationId,
    isOpen && takesPriorProject(brief),
  )
  const draft = useBriefDraft(brief, { savedStyle, resources, prior, isOpen })
  const asked = editedBriefOf(
    brief,
    draft,
    savedStyle,
    briefLevelOf(brief, draft.level) === 'advanced',
  )
  const isEmpty = !doesAnything(brief)
  const { estimates, isUpdating } = useBriefEstimates(asked, isOpen && !isEmpty)
  const { start, isStarting } = useBriefStart(conversationId, messageId ?? '')

  const level = chosenLevelOf(brief, draft.level, estimates)
  const isChanged = (started: typeof draft): boolean =>
    brief !== proposed || isBriefDraftChanged(brief, started, savedStyle)
  const ownEstimate = isChanged(draft) ? null : estimate
  const price = isEmpty ? null : estimates ? estimates[level] : ownEstimate
  const isConfirmation =
    Boolean(brief.baseProject) || (isOpen && hasEarlierBrief(thread, messageId ?? ''))
  const hasHeader = !brief.baseProject || Boolean(startedRunId)

  const startDraft = () => {
    const started = level === briefLevelOf(brief, draft.level) ? draft : { ...draft, level }
    const edited = editedBriefOf(brief, started, savedStyle, level === 'advanced')
    start(isChanged(started) ? edited : undefined)
  }

  if (!hasHeader && !isOpen) return null
  return (
    <article aria-label={t('brief.title')} className={THREAD_CARD}>
      {hasHeader && (
        <BriefHeader brief={brief} projects={thread.projects} startedRunId={startedRunId} />
      )}
      <Fold>
        {isOpen && (
          <BriefClips
            original={proposed}
            brief={chosen ?? proposed}
            projects={thread.projects}
            media={thread.media}
            sets={setsIn(thread.messages ?? [])}
            cost={isEmpty ? 0 : price?.creditsExpected}
            isUpdating={isUpdating}
            onChange={onChoose}
          />
        )}
      </Fold>
      <Fold>
        {isOpen && !isConfirmation && (
          <BriefBody
            brief={brief}
            draft={draft}
            thread={thread}
            savedStyle={savedStyle}
            gallery={projects}
            isAdvanced={level === 'advanced'}
            isStarted={Boolean(startedRunId)}
          />
        )}
      </Fold>
      <Fold>
        {isOpen && (
          <>
            <PlanAnswers
              thread={thread}
              messageId={messageId}
              isDisabled={isTurnActive}
              hasRule={hasHeader}
            />
            <BriefFooter
              thread={thread}
              estimate={price}
              mediaIds={[...draft.mediaIds, ...draft.resources.map(({ mediaId }) => mediaId)]}
              takesLogo={level === 'advanced'}
              isUpdating={isUpdating}
              isStarting={isStarting}
              isEmpty={isEmpty}
              canStart={!isTurnActive && !isResolving}
              isConfirmation={isConfirmation}
              hasRule={hasHeader}
              onStart={startDraft}
            >
              <PlanSteps thread={thread} messageId={messageId} isDisabled={isTurnActive} />
            </BriefFooter>
          </>
        )}
      </Fold>
    </article>
  )
}
