import { Button } from '@renderer/shared/controls/Button';

/** Stands in for a view that failed to render, tabs and all, so it has to offer a way on. */
export function FailedView({ onOpenSettings }: { onOpenSettings: () => void }) {
  return (
    <div role="alert" className="flex flex-col items-center justify-center gap-4">
      <p className="text-[14px] text-pavu-text-secondary">This view couldn't be shown.</p>
      <Button variant="secondary" onClick={onOpenSettings}>
        Open settings
      </Button>
    </div>
  );
}
