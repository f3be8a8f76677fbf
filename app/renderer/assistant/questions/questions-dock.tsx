import { memo } from 'react'
import { useTranslation } from 'react-i18next'

import {
  isTurnActive,
  textMessageOf,
  useConversationComposer,
  useConversationSender,
  useTurn,
} from '../../features/conversations/index.ts'
import type { Conversation } from '../../foundation/api/index.ts'
import { useBriefQuestionsPending } from './brief-question-steps.ts'
import { BriefQuestions } from './brief-questions.tsx'
import { ChoiceList } from './choices/choice-list.tsx'
import {
  choiceNumberLimit,
  type ChoicesQuestion,
  openChoicesQuestion,
} from './choices/choice-rules.ts'
import { QuestionCard, QuestionReveal } from './question-card.tsx'
import { EditStyleSlides } from './slides/style-question.tsx'

type QuestionsDockProps = { thread: Conversation | null | undefined; canAnswer: boolean }

/** A single button asks nothing: nobody has to press it. */
const titleKeyOf = ({ families, options }: ChoicesQuestion) =>
  families ? 'style_title' : options.length === 1 ? 'only_one' : 'choose_one'

/** What the assistant asks, above the composer. It takes no room while nothing is asked. */
export function QuestionsDock({ thread, canAnswer }: QuestionsDockProps) {
  const turn = useTurn(thread?.conversationId ?? '')
  if (!thread) return null
  const sendingText =
    turn && isTurnActive(turn)
      ? (turn.message.parts.find((part) => part.type === 'text')?.text ?? '')
      : null
  return (
    <Questions
      key={thread.conversationId}
      thread={thread}
      canAnswer={canAnswer}
      sendingText={sendingText}
    />
  )
}

// Kept from being redrawn with every streamed piece of an answer.
const Questions = memo(function Questions({
  thread,
  canAnswer,
  sendingText,
}: {
  thread: Conversation
  canAnswer: boolean
  sendingText: string | null
}) {
  const { t } = useTranslation('assistant')
  const { send } = useConversationSender()
  const open = openChoicesQuestion(thread.messages ?? [], sendingText)
  // A first brief asks for its style itself, among its own questions.
  const isLeftToBrief = useBriefQuestionsPending(thread) && open?.families
  const question = isLeftToBrief ? null : open
  const { focusComposer } = useConversationComposer()

  function answer(reply: string) {
    // The card goes away, and would take the keyboard's place on the page with it.
    focusComposer()
    return send(textMessageOf(reply))
  }

  return (
    <>
      <QuestionReveal>
        {question && (canAnswer || sendingText !== null) && (
          <QuestionCard
            questionKey={question.messageId}
            title={t(`brief_questions.${titleKeyOf(question)}`)}
          >
            {question.families ? (
              <EditStyleSlides
                slides={question.families}
                selected={
                  question.families.find(({ option }) => option.reply === question.pickedReply)
                    ?.family
                }
                isDisabled={!canAnswer}
                onPick={({ option }) => answer(option.reply)}
              />
            ) : (
              <ChoiceList
                options={question.options}
                isActive={canAnswer}
                pickedReply={question.pickedReply}
                numberLimit={choiceNumberLimit(thread.media)}
                onPick={answer}
              />
            )}
          </QuestionCard>
        )}
      </QuestionReveal>
      <BriefQuestions thread={thread} isSuppressed={question !== null} />
    </>
  )
})
