import { expect, test } from 'vitest'

import { mount } from '../../../testing/mount.tsx'
import { EditorScreen } from './editor-screen.tsx'

test('the loading mark stands still under the editor, and goes with it', () => {
  const { container, update } = mount(<EditorScreen />)
  const [lap] = container.querySelector('svg g')!.getAnimations()
  expect(lap!.playState).toBe('running')
  update(<EditorScreen overlayVisible={false} />)
  expect(lap!.playState).toBe('paused')
  update(null)
  // The page keeps a paused animation, and with it the screen that it belongs to.
  expect(lap!.playState).toBe('idle')
})
