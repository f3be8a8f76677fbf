import {
  Component,
  createRef,
  type ReactNode,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { createPortal } from 'react-dom'

/**
 * Content that lives on while the page around it is laid out anew. `source` stays where it is;
 * `place` stands now here, now there, and takes along what plays, what is typed and the focus.
 * A new `layout` announces that the place is about to change.
 */
export function useMovable(
  content: ReactNode,
  layout: unknown,
): { source: ReactNode; place: ReactNode } {
  const [element] = useState(createUnseenBox)
  const [wasShown, setWasShown] = useState(false)
  return {
    source: (
      <>
        <Shelf element={element} layout={layout} />
        {wasShown && createPortal(content, element)}
      </>
    ),
    place: content && <MovablePlace element={element} onShown={() => setWasShown(true)} />,
  }
}

type ShelfProps = { element: HTMLElement; layout: unknown }

/**
 * Keeps the element in the document between two places. Only a class hears of a change before the
 * old place is gone, and with it the focus.
 */
class Shelf extends Component<ShelfProps> {
  private readonly shelf = createRef<HTMLDivElement>()

  override getSnapshotBeforeUpdate(before: ShelfProps): null {
    const { element, layout } = this.props
    if (before.layout !== layout && element.isConnected) moveInto(this.shelf.current!, element)
    return null
  }

  // React asks for it wherever there is a snapshot.
  override componentDidUpdate(): void {}

  override render(): ReactNode {
    return <div ref={this.shelf} hidden />
  }
}

type MovablePlaceProps = { element: HTMLElement; onShown: () => void }

function MovablePlace({ element, onShown }: MovablePlaceProps) {
  const ref = useRef<HTMLDivElement>(null)
  const show = useEffectEvent(onShown)
  useLayoutEffect(() => {
    moveInto(ref.current!, element)
    show()
  }, [element])
  return <div ref={ref} className="contents" />
}

function createUnseenBox(): HTMLElement {
  const element = document.createElement('div')
  element.className = 'contents'
  return element
}

/** An element that is moved goes on playing and keeps the focus, where one put in anew does not. */
function moveInto(parent: HTMLElement, element: HTMLElement): void {
  if (element.isConnected && parent.isConnected) parent.moveBefore(element, null)
  else parent.append(element)
}
