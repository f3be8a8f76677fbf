import type { Conversation, MessagePart, SavedStyle } from '../../foundation/api/index.ts'
import { BriefCard, BriefCardReveal, useNewestBrand } from '../brief/index.ts'
import { MessageText } from '../message-text/index.ts'
import { useBriefQuestionsPending, useIsBrandLeftOut } from '../questions/index.ts'
import { MediaChipRow } from '../resources/index.ts'
import { type BriefRunStates, RUN_STATUSES, type StartOverState } from '../run-state/index.ts'
import { RunCard, RunResultCards } from '../runs/index.ts'

type BriefPart = Extract<MessagePart, { type: 'brief' }>
type StoredMessage = BriefRunStates & { messageId: string; startOver: StartOverState | null }

type AssistantMessagePartsProps = {
  parts: readonly MessagePart[]
  thread: Conversation
  /** Absent while the answer is streamed; its brief then shows only the summary. */
  stored?: StoredMessage
  isMarkShown?: boolean
}

const TOOL_REPORT = /^[a-z_]+: \S/

/** The words that a part says. Reports of the assistant's tools, and what follows a brief, are not for the reader. */
function wordsOf(part: MessagePart, index: number, parts: readonly MessagePart[]): string | null {
  if (part.type === 'brief') return part.summary
  if (part.type !== 'text' || parts.slice(0, index).some(({ type }) => type === 'brief'))
    return null
  const text = part.text.trim()
  return TOOL_REPORT.test(text) || RUN_STATUSES.some((status) => status === text) ? null : text
}

export function AssistantMessageParts({
  parts,
  thread,
  stored,
  isMarkShown = false,
}: AssistantMessagePartsProps) {
  const words = parts.map(wordsOf)
  const markIndex = isMarkShown ? -1 : words.findIndex(Boolean)
  return parts.flatMap((part, index) => [
    words[index] ? (
      <MessageText key={`words-${index}`} text={words[index]} hasMark={index === markIndex} />
    ) : null,
    <PartCard key={`${part.type}-${index}`} part={part} thread={thread} stored={stored} />,
  ])
}

function PartCard({
  part,
  thread,
  stored,
}: {
  part: MessagePart
  thread: Conversation
  stored?: StoredMessage
}) {
  const { conversationId, media = {}, projects = {} } = thread
  switch (part.type) {
    case 'media':
      return <MediaChipRow mediaIds={part.mediaIds} media={media} isUser={false} />
    case 'brief':
      return stored && <StoredBrief part={part} thread={thread} stored={stored} />
    case 'run': {
      const startOver = stored?.startOver?.runId === part.runId ? stored.startOver : null
      return (
        <RunCard
          runId={part.runId}
          conversationId={conversationId}
          isSuperseded={stored?.supersededRunIds.has(part.runId) ?? false}
          startOver={startOver}
        />
      )
    }
    case 'projects':
      return (
        <RunResultCards
          conversationId={conversationId}
          collectionId={part.collectionId}
          projectIds={part.projectIds}
          projects={projects}
        />
      )
    default:
      return null
  }
}

function StoredBrief({
  part,
  thread,
  stored,
}: {
  part: BriefPart
  thread: Conversation
  stored: StoredMessage
}) {
  const { brief, estimate, savedStyle } = part
  const { messageId, openBriefMessageId, briefRunIds } = stored
  const brand = useNewestBrand()
  const isBrandLeftOut = useIsBrandLeftOut(thread.conversationId)
  const areQuestionsPending = useBriefQuestionsPending(thread)
  if (areQuestionsPending && brief.level === 'advanced' && !brief.baseProject) return null
  return (
    <BriefCardReveal key={JSON.stringify(brief)} revealKey={JSON.stringify(brief)}>
      <BriefCard
        brief={brief}
        estimate={estimate ?? null}
        savedStyle={isBrandLeftOut ? null : savedStyleWithBrand(brand, savedStyle)}
        thread={thread}
        messageId={messageId}
        isOpen={messageId === openBriefMessageId}
        startedRunId={briefRunIds.get(messageId) ?? null}
      />
    </BriefCardReveal>
  )
}

/** The brand may have been changed since the brief was written. */
function savedStyleWithBrand(
  brand: ReturnType<typeof useNewestBrand>,
  style: BriefPart['savedStyle'],
): SavedStyle | null {
  if (!brand) return style ?? null
  return {
    summary: style && style.colors.join() === brand.colors.join() ? style.summary : null,
    colors: brand.colors,
    logo: brand.logo ?? undefined,
    hasBrandAssets: Boolean(
      brand.logo || brand.document || brand.references.length || brand.links.length,
    ),
  }
}
