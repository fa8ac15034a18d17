using Velmoor.Game.Save;

namespace Velmoor.Game.DevTools;

/// <summary>For test scenes and tests that set fields of the account directly.</summary>
public static class RecordEditing
{
    /// <summary>Changes a record and hands it back: <c>piece.Edit(piece => piece.Level = 3)</c>.</summary>
    public static T Edit<T>(this T record, Action<T> change) where T : class, ISaveDataInstance
    {
        change(record);
        SaveHandler.Set(record);
        return record;
    }
}
