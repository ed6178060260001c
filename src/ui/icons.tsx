// The icons that several screens share, each at its usual size; a class may give another one.
import {
  ArrowRight,
  ArrowUp,
  Calendar,
  Camera,
  Check,
  ChevronDown,
  ChevronRight,
  CloudOff,
  FilePlusCorner,
  Image,
  Info,
  type LucideIcon,
  type LucideProps,
  Package,
  Plus,
  Search,
  Share2,
  ShoppingBag,
  SlidersHorizontal,
  Store,
  Trash2,
  TrendingUp,
  TriangleAlert,
  Users,
  X,
} from 'lucide-react';
import { classNames } from './styles';

export interface IconProps {
  className?: string;
}

/** The size stands in attributes, so any size class beats it. */
function sharedIcon(Drawing: LucideIcon, size: string, placing = '') {
  return function SharedIcon({ className }: IconProps) {
    const classes = classNames(placing, className) || undefined;
    return <Drawing aria-hidden="true" width={size} height={size} className={classes} />;
  };
}

function tabIcon(Drawing: LucideIcon) {
  return function TabIcon(attributes: LucideProps) {
    return <Drawing {...attributes} />;
  };
}

export const ChevronRightIcon = sharedIcon(ChevronRight, '1.25rem');
export const ChevronDownIcon = sharedIcon(ChevronDown, '0.75rem');
export const InfoIcon = sharedIcon(Info, '1rem');
export const WarningIcon = sharedIcon(TriangleAlert, '1rem');
/** The font has no such arrow («Склад → Магазин»), so it is drawn, as high as the text it stands in. */
export const ArrowRightIcon = sharedIcon(ArrowRight, '1em', 'inline align-[-0.125em]');
export const ArrowUpIcon = sharedIcon(ArrowUp, '1.25rem');
export const CloseIcon = sharedIcon(X, '1rem');
export const PlusIcon = sharedIcon(Plus, '1rem');
export const CheckIcon = sharedIcon(Check, '18px');
export const TrashIcon = sharedIcon(Trash2, '1rem');
export const StoreIcon = sharedIcon(Store, '0.875rem');
export const PackageIcon = sharedIcon(Package, '0.875rem');
export const SearchIcon = sharedIcon(Search, '1.25rem');
export const ShoppingBagIcon = sharedIcon(ShoppingBag, '1rem');
export const SlidersIcon = sharedIcon(SlidersHorizontal, '1.25rem');
export const CalendarIcon = sharedIcon(Calendar, '1.25rem');
export const CameraIcon = sharedIcon(Camera, '18px');
export const ImageIcon = sharedIcon(Image, '18px');
export const CloudOffIcon = sharedIcon(CloudOff, '1rem');
export const ShareIcon = sharedIcon(Share2, '1rem');
export const TrendLineIcon = sharedIcon(TrendingUp, '1.25rem');

export const TodayTabIcon = tabIcon(Calendar);
export const OperationsTabIcon = tabIcon(FilePlusCorner);
export const ProductsTabIcon = tabIcon(Package);
export const CustomersTabIcon = tabIcon(Users);
