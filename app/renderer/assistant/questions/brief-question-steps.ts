/*
 * Keeps track of how far the questions before an edit have come in each conversation, and works
 * out which of them to ask. Answers go into maps in memory and, where they must outlast a reload,
 * into storage as well. Each write then calls the listeners, so the hooks that read this state
 * through useSyncExternalStore render again.
 */
import { useSyncExternalStore } from 'react'

import type { AssistantMessage, Conversation } from '../../foundation/api/index.ts'
import { storedText } from '../../foundation/stored-values/index.ts'
import { runIdOf } from '../run-state/index.ts'
import { familyQuestionOf } from './choices/choice-rules.ts'

export type BriefQuestionStep = 'prior' | 'style' | 'brand' | 'resources'

const storedDoneTime = (conversationId: string) =>
  storedText(`kavrix.brief-questions-done.${conversationId}`)

const storedBrandRefusal = (conversationId: string) =>
  storedText(`kavrix.brand-left-out.${conversationId}`)

// Answers are kept here too, so that a storage that takes nothing cannot hold the brief back.
const shownSteps = new Map<string, BriefQuestionStep | 'done'>()
/**
 * False is an answer of its own here, distinct from a missing entry, which sends the reader to
 * storage.
 */
const brandRefusals = new Map<string, boolean>()
const listeners = new Set<() => void>()

function subscribe(listener: () => void) {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

export function showBriefQuestionStep(
  conversationId: string,
  step: BriefQuestionStep | 'done',
): void {
  // The map must be written before the listeners run, since they read the new state at once. Only
  // "done" is also stored; a step in between is forgotten on reload.
  shownSteps.set(conversationId, step)
  if (step === 'done') storedDoneTime(conversationId).write(new Date().toISOString())
  for (const listener of listeners) listener()
}

/** Whoever lets the assistant choose gets a look as if no brand were saved, and keeps the brand. */
export function leaveBrandOut(conversationId: string, isLeftOut: boolean): void {
  brandRefusals.set(conversationId, isLeftOut)
  const stored = storedBrandRefusal(conversationId)
  if (isLeftOut) stored.write(new Date().toISOString())
  else stored.clear()
  for (const listener of listeners) listener()
}

export const useIsBrandLeftOut = (conversationId: string): boolean =>
  useSyncExternalStore(
    subscribe,
    () => brandRefusals.get(conversationId) ?? Boolean(storedBrandRefusal(conversationId).read()),
  )

function useShownStep(conversationId: string) {
  // A stored "done" wins over the step in memory, so finished questions do not return after a
  // reload.
  return useSyncExternalStore(subscribe, () =>
    storedDoneTime(conversationId).read() ? 'done' : shownSteps.get(conversationId),
  )
}

export function useBriefQuestionsPending({ conversationId, messages = [] }: Conversation): boolean {
  // A run in any message ends the questions too, whether or not they were answered.
  return useShownStep(conversationId) !== 'done' && !messages.some(runIdOf)
}

/** The assistant's briefs, the newest first. */
export function briefsIn(messages: readonly AssistantMessage[]) {
  // The copy made by toReversed leaves the conversation's own list in its order.
  return messages.toReversed().flatMap(({ messageId, role, parts }) => {
    const part = parts.find((each) => each.type === 'brief')
    return part && role === 'ASSISTANT' ? { messageId, brief: part.brief } : []
  })
}

export function needsBriefQuestions(messages: readonly AssistantMessage[]): boolean {
  const latest = briefsIn(messages)[0]?.brief
  // One question about the family anywhere is enough. Otherwise only the newest brief counts, and
  // it must be advanced and without a base project.
  return messages.some(familyQuestionOf) || (latest?.level === 'advanced' && !latest.baseProject)
}

export function useBriefQuestionsState(
  { conversationId, messages = [] }: Conversation,
  { hasPriors, usesPrior }: { hasPriors: boolean; usesPrior: boolean },
) {
  const shown = useShownStep(conversationId)
  // Together with the line below this gives two steps when an earlier edit is used, four when
  // there are some but none is used, and three when there are none.
  const steps: BriefQuestionStep[] =
    hasPriors && usesPrior ? ['resources'] : ['style', 'brand', 'resources']
  if (hasPriors) steps.unshift('prior')
  const styleQuestion = familyQuestionOf(messages.at(-1))
  // A remembered step that is no longer in the list falls back to the first: "style" becomes
  // "prior" once an earlier edit is used.
  const step =
    styleQuestion && !hasPriors ? 'style' : (steps.find((each) => each === shown) ?? steps[0]!)
  return { steps, step, styleQuestion }
}
