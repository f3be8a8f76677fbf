export { HookTool } from './hook-tool.tsx'
