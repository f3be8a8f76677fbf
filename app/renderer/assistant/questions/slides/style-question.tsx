/*
 * Shows edit styles as slides and saves a pick on a brief that is already in the conversation.
 * EditStyleSlides only draws and reports; StyleQuestion looks up the brief, orders the slides and
 * remembers the pick. A pick is marked at once, then sent to the server, and on success the cached
 * conversation is patched to carry the same style.
 */
import { useMutation, useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { updateConversation } from '../../../features/conversations/index.ts'
import {
  briefEditStyleOf,
  type Conversation,
  EDIT_STYLE_FAMILIES,
  type EditStyleChoice,
  useDomain,
} from '../../../foundation/api/index.ts'
import { EditStyleSample, useFamilyTexts } from '../../edit-styles/index.ts'
import { briefsIn } from '../brief-question-steps.ts'
import { Slide, SlideRow } from './slide-row.tsx'

type StyleSlide = { family: EditStyleChoice; option?: { detail?: string | null } }

type EditStyleSlidesProps<Entry> = {
  slides: Entry[]
  selected?: EditStyleChoice | null
  isDisabled?: boolean
  onPick: (slide: Entry) => void
}

/**
 * Generic so that onPick hands back the caller's own entry with whatever else it carries.
 * Selection is compared by family, so entries that share the selected family are marked together.
 */
export function EditStyleSlides<Entry extends StyleSlide>({
  slides,
  selected,
  isDisabled,
  onPick,
}: EditStyleSlidesProps<Entry>) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief_questions' })
  const textsOf = useFamilyTexts()
  return (
    <SlideRow
      label={t('style_title')}
      previousLabel={t('previous_styles')}
      nextLabel={t('next_styles')}
    >
      {slides.map((slide, index) => (
        <Slide
          key={index}
          {...textsOf(slide.family, slide.option?.detail)}
          data-testid="brief-style-slide"
          data-family={slide.family}
          isSelected={slide.family === selected}
          disabled={isDisabled}
          onClick={() => onPick(slide)}
        >
          <EditStyleSample family={slide.family} className="w-18" />
        </Slide>
      ))}
    </SlideRow>
  )
}

function useSaveBriefEditStyle(conversationId: string) {
  const { domain } = useDomain()
  const cache = useQueryClient()
  // Mutations with the same scope id run one after another, so two quick picks in one conversation
  // are saved in the order they were clicked.
  return useMutation({
    scope: { id: `brief-edit-style-${conversationId}` },
    mutationFn: ({ messageId, family }: { messageId: string; family: EditStyleChoice }) =>
      domain.getAssistantContext().saveEditStyle(conversationId, messageId, family),
    // Writes the pick into the cached conversation from the variables of the call; the server's
    // answer is not used.
    onSuccess: (_answer, { messageId, family }) =>
      updateConversation(cache, conversationId, (conversation) => ({
        ...conversation,
        messages: conversation.messages?.map((message) => {
          // Other messages keep their identity, so whatever compares them by reference sees no
          // change.
          if (message.messageId !== messageId) return message
          const parts = message.parts.map((part) =>
            part.type === 'brief'
              ? { ...part, brief: { ...part.brief, editStyle: { family } } }
              : part,
          )
          return { ...message, parts }
        }),
      })),
    onError: (error) =>
      console.error('Failed to save the edit style picked on the brief card', error),
  }).mutate
}

/** The style of a brief that stands already: a pick is saved on it. */
export function StyleQuestion({ thread }: { thread: Conversation }) {
  // Takes the first advanced brief in the order briefsIn gives. Without one, nothing is stated and
  // a pick stays local.
  const latest = briefsIn(thread.messages ?? []).find(({ brief }) => brief.level === 'advanced')
  const stated = latest ? briefEditStyleOf(latest.brief) : null
  const save = useSaveBriefEditStyle(thread.conversationId)
  const [picked, setPicked] = useState<EditStyleChoice | null>(null)
  // Computed once, so the slides keep their places after a pick changes the stated style. The
  // stated one comes first and the Set drops its repeat: with B stated among A, B and C, the order
  // is B, A, C, auto.
  const [slides] = useState(() =>
    [
      ...new Set<EditStyleChoice>([...(stated ? [stated] : []), ...EDIT_STYLE_FAMILIES, 'auto']),
    ].map((family) => ({ family })),
  )
  // The local pick comes first and outranks the stated style, so the mark moves without waiting
  // for the save.
  const pick = ({ family }: StyleSlide) => {
    setPicked(family)
    if (latest) save({ messageId: latest.messageId, family })
  }
  return <EditStyleSlides slides={slides} selected={picked ?? stated} onPick={pick} />
}
