export { useHookHandoff } from './use-hook-handoff.ts'
