import { useEffect } from 'react';
import { create } from 'zustand';

type StageModule = typeof import('../../scene/SceneStage');

const useStageModule = create<Partial<StageModule>>(() => ({}));

/** The 3-D library is most of the page's weight, so it is fetched apart from the rest. */
function loadStageModule(): void {
  import('../../scene/SceneStage').then(
    ({ SceneStage }) => useStageModule.setState({ SceneStage }),
    (error) => console.warn('⚠️ The 3-D stage could not be loaded; models will not be shown:', error),
  );
}

/** Has the module ready before the first model is asked for, without holding up the orb. */
export function useStagePreload(): void {
  useEffect(() => {
    const request = requestIdleCallback(loadStageModule);
    return () => cancelIdleCallback(request);
  }, []);
}

/** Absent until the module has loaded. */
export function useSceneStage(): StageModule['SceneStage'] | undefined {
  useEffect(loadStageModule, []);
  return useStageModule((module) => module.SceneStage);
}
