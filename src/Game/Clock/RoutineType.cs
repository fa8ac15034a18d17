namespace Velmoor.Game.Clock;

/// <summary>What begins anew with the calendar, in UTC.</summary>
public enum RoutineType
{
    None = 0,
    Daily = 1,
    Weekly = 2,
    Monthly = 3,
}
