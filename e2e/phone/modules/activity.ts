/** Whether the app is in front. The system's own screens, such as a file picker, take its place for a while. */
import { emit } from '../events';
import { setTimeout } from '../originals';

let state = 'active';
export const activity = () => ({ app_state: state });

function change(next: 'active' | 'background'): void {
  state = next;
  emit('appStateDidChange', activity());
}

// The home key: whoever hides the page leaves the app, in the browser too.
document.addEventListener('visibilitychange', () =>
  change(document.visibilityState === 'hidden' ? 'background' : 'active'),
);

/** Another screen gives its answer before the app is in front again. */
export async function leaveFor<Answer>(other: () => Promise<Answer>): Promise<Answer> {
  change('background');
  try {
    return await other();
  } finally {
    setTimeout(() => change('active'), 0);
  }
}
