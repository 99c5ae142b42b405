/*
 * Names the vehicles on one row, each title once and in order of first appearance, or draws
 * nothing without vehicles.
 */
import { ItemUseRow } from './ItemUseRow';

type VehicleBadgesProps = { vehicles: readonly { title: string }[]; testID?: string };

export function VehicleBadges({ vehicles, testID }: VehicleBadgesProps) {
  if (!vehicles.length) return null;
  const titles = [...new Set(vehicles.map(({ title }) => title))];
  return <ItemUseRow kind="vehicles" titles={titles} testID={testID} />;
}
