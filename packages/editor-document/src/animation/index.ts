export { BackgroundAnimation, PhaseAnimation, stepsFitWindow } from './phase-animation.ts'
export { AnimationStep, animationSteps, BackgroundPose, Pose } from './pose.ts'
export {
  ScheduledTextAnimation,
  TextAnimation,
  TextSchedule,
  TimedTextAnimation,
} from './text-animation.ts'
export { RangeSelector, TextSplit, TextStagger, WigglySelector } from './text-split.ts'
