/*
 * Lets the left and right arrow keys step through the scenes, listening on the whole window while
 * the component is mounted. A key press is dropped if it belongs to something else, such as a text
 * field or a closed tool; otherwise it selects the neighbouring scene.
 */
import { type RefObject, useEffect, useEffectEvent } from 'react'

import { isInClosedTool } from '../closed-tool.ts'
import type { LayoutChoices } from './use-layout-choices.ts'

const SCENE_STEP_KEYS: Record<string, number | undefined> = { ArrowLeft: -1, ArrowRight: 1 }

const EDITABLE_TARGETS = [
  'input:not([type=checkbox], [type=radio], [type=button])',
  'textarea',
  'select',
  '[contenteditable=true]',
  '[role=slider]',
].join()

export function useSceneArrowKeys(
  panel: RefObject<HTMLElement | null>,
  { sceneIndex, sceneCount, selectScene }: LayoutChoices,
): void {
  // As an effect event it sees the latest scene index, though the listener is attached only once.
  const onKey = useEffectEvent((event: KeyboardEvent) => {
    const step = SCENE_STEP_KEYS[event.key]
    if (!step || event.altKey || event.ctrlKey || event.metaKey || event.shiftKey) return
    if (event.defaultPrevented || isInClosedTool(panel.current)) return
    if (event.target instanceof Element && event.target.closest(EDITABLE_TARGETS)) return
    const index = sceneIndex + step
    // At either end the key keeps its default action: with 3 scenes, a step right from index 2
    // gives 3 and stops here.
    if (index < 0 || index >= sceneCount) return
    event.preventDefault()
    selectScene(index)
  })
  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKey(event)
    window.addEventListener('keydown', listener)
    return () => window.removeEventListener('keydown', listener)
  }, [])
}
