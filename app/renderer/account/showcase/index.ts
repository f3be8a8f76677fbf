export { DemoShowcasePage } from './demo-showcase-page.tsx'
