// The system has a dialog for days, but no calendar that could stand in a page.
export { MonthCalendar as Calendar } from '@/ui/forms/MonthCalendar';
