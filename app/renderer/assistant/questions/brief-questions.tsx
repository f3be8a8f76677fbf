/*
 * Asks about one part of a brief at a time (prior, style, brand or resources) on a card over a
 * conversation. The result of usePriorProject is passed to useBriefQuestionsState, which gives the
 * list of steps and the current one, so those two hooks have to run in that order. The current
 * step is not kept in this component: the buttons report the next one through
 * showBriefQuestionStep under the conversation's id. Answers leave in different ways, a style as a
 * sent message and a brand through its own save.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import {
  textMessageOf,
  useConversationComposer,
  useConversationSender,
  useIsTurnActive,
} from '../../features/conversations/index.ts'
import type { Conversation } from '../../foundation/api/index.ts'
import { BrandQuestion } from '../brief/brand/index.ts'
import { usePriorProject } from '../brief/prior/index.ts'
import {
  briefsIn,
  needsBriefQuestions,
  showBriefQuestionStep,
  useBriefQuestionsPending,
  useBriefQuestionsState,
} from './brief-question-steps.ts'
import type { FamilyChoice } from './choices/choice-rules.ts'
import { QuestionCard, QuestionFooter, QuestionReveal } from './question-card.tsx'
import { ResourcesQuestion } from './resources-question.tsx'
import { PriorProjectCarousel } from './slides/prior-project-carousel.tsx'
import { EditStyleSlides, StyleQuestion } from './slides/style-question.tsx'
import { useBrandAnswer } from './use-brand-answer.ts'

const SKIP_TEXTS = { prior: null, style: null, brand: 'skip', resources: 'resources_none' } as const

export function BriefQuestions({
  thread,
  isSuppressed,
}: {
  thread: Conversation
  isSuppressed: boolean
}) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief_questions' })
  const { conversationId, messages = [] } = thread
  const { send } = useConversationSender()
  const { focusComposer } = useConversationComposer()
  const isTurnActive = useIsTurnActive(conversationId)
  const isDue = useBriefQuestionsPending(thread) && needsBriefQuestions(messages)
  const { projects, prior, isResolving } = usePriorProject(
    conversationId,
    isDue,
    briefsIn(messages)[0]?.brief.refs?.priorProject,
  )
  const { steps, step, styleQuestion } = useBriefQuestionsState(thread, {
    hasPriors: projects.length > 0,
    usesPrior: prior !== null,
  })
  // Both the brand answer and the flag below live here rather than in the question bodies, because
  // a body is unmounted as soon as the step changes. Going back and forth would otherwise lose
  // them.
  const brand = useBrandAnswer(conversationId)
  const [hasAddedResources, setHasAddedResources] = useState(false)

  const position = steps.indexOf(step)
  const move = (by: 1 | -1) => {
    // Past the last step there is no entry, so the move ends in 'done' and the keyboard goes to
    // the composer. With two steps, moving on from position 1 reads index 2 and finds nothing.
    const next = steps[position + by] ?? 'done'
    showBriefQuestionStep(conversationId, next)
    if (next === 'done') focusComposer()
  }
  const answerStyle = ({ option }: FamilyChoice) => {
    // The step stays where it is when send returns something falsy, so the question can be
    // answered again.
    if (send(textMessageOf(option.reply))) move(1)
  }
  const advance = async () => {
    // The earlier edit's style stands, so the assistant's question about it is answered here.
    if (step === 'prior' && prior && styleQuestion)
      return answerStyle(styleQuestion.find(({ family }) => family === 'auto') ?? styleQuestion[0]!)
    // Saving comes before moving, and a brand that was not saved keeps its card open.
    if (step !== 'brand' || (await brand.save())) move(1)
  }

  // Null for prior and style: those steps have no skip label, and going on from them needs no
  // answer first.
  const skipText = SKIP_TEXTS[step]
  const footer = (
    <QuestionFooter
      skipLabel={skipText && t(skipText)}
      isFirst={position === 0}
      isLast={position === steps.length - 1}
      canGoOn={!skipText || brand.isGiven || (step === 'resources' && hasAddedResources)}
      isBusy={brand.isSaving}
      onBack={() => move(-1)}
      onNext={() => void advance()}
    />
  )
  const bodies = {
    prior: (
      <PriorProjectCarousel
        conversationId={conversationId}
        projects={projects}
        selectedId={prior?.projectId}
      />
    ),
    style: styleQuestion ? (
      <EditStyleSlides slides={styleQuestion} isDisabled={isTurnActive} onPick={answerStyle} />
    ) : (
      <StyleQuestion thread={thread} />
    ),
    brand: <BrandQuestion answer={brand.answer} kit={brand.kit} onChange={brand.change} />,
    resources: <ResourcesQuestion thread={thread} onAdded={() => setHasAddedResources(true)} />,
  }
  // The reveal wrapper is rendered even without a card; the conditions inside decide about the
  // card alone. A style question from the conversation has no footer, since picking a slide
  // already sends the answer and moves on.
  return (
    <QuestionReveal>
      {isDue && !isSuppressed && !isResolving && (
        <QuestionCard
          questionKey={step}
          title={t(`${step}_title`)}
          eyebrow={t('position', { position: position + 1, total: steps.length })}
          footer={step === 'style' && styleQuestion ? null : footer}
        >
          {bodies[step]}
        </QuestionCard>
      )}
    </QuestionReveal>
  )
}
