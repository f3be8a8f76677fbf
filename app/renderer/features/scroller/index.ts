export { HorizontalScroller } from './horizontal-scroller.tsx'
