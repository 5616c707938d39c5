// The system has a dialog for choosing a day, but no calendar that fits into a page.
export { MonthCalendar as Calendar } from '@/ui/forms/MonthCalendar';
