export { MonthCalendar as Calendar } from '@/ui/forms/MonthCalendar';
