// The names of all that may be counted, or reported as an error. What each may tell is in main/telemetry/measuredEvents.ts.

/** What the window may ask to be counted. */
export const UI_EVENTS = [
  'model_setup_viewed',
  'model_setup_dismissed',
  'model_guide_step_viewed',
  'model_guide_step_action',
  'model_guide_paused',
  'model_guide_resumed',
  'model_demo_result',
] as const

export type UiEvent = (typeof UI_EVENTS)[number]

export type EventName =
  | UiEvent
  | 'usage_started'
  | 'app_active'
  | 'real_folder_opened'
  | 'model_connection_started'
  | 'model_connection_completed'
  | 'model_connection_failed'
  | 'model_treatments_activated'
  | 'model_treatment_changed'
  | 'cr_exported'
  | 'cr_mail_handoff'
  | 'cr_send_accepted'
  | 'cr_issued'
  | 'feedback_sent'
  | 'update_failed'
  | 'version_changed'
  | 'process_exit'
  | 'renderer_unresponsive'
  | 'unclean_exit_detected'
  | '$exception'
