/*
 * Sends one filled record of each type marked with SavedInAttribute through the database and
 * compares its JSON before and after. Fill builds the values by reflection, so a new type is
 * covered as soon as it is marked. The records stay the same objects throughout: saved, blanked,
 * and filled again by the reload.
 */
using System.Collections;
using System.Reflection;
using Velmoor.Engine.Json;
using Velmoor.Game.Save;

namespace Velmoor.Game.Tests.Save;

/// <summary>Every kind of record there is. A new one needs no test of its own for this.</summary>
public class EveryRecordTests
{
    [Fact]
    public void What_a_record_holds_comes_back_from_the_database()
    {
        using var game = new GameHost();
        game.Await(SaveHandler.InitializeAsync());
        var kinds = Marked.Types<SavedInAttribute>().ToList();
        Assert.Equal(kinds.Count, kinds.DistinctBy(SavePaths.GetCategoryName).Count()); // each has a folder of its own

        var records = kinds.Select(kind => (ISaveDataInstance)Fill(kind)!).ToList();
        foreach (var record in records)
        {
            record.KEY = "No. 1";
            SaveHandler.Set(record);
        }

        var texts = records.Select(JsonFormat.Records.Write).ToList();
        Assert.True(game.Await(SaveHandler.FlushPendingWritesAsync()).CompletedSuccessfully);
        // Blanks the records in place, so the old values can only come back from the database; the
        // texts to compare were written before this.
        foreach (var record in records)
            JsonFormat.Records.Overwrite(record, JsonFormat.Records.Write(Activator.CreateInstance(record.GetType())));
        game.Await(SaveHandler.ReloadAllDataAsync());
        Assert.Equal(texts, records.Select(JsonFormat.Records.Write));
    }

    /// <summary>Something of the type that differs from a new one wherever it can.</summary>
    private static object? Fill(Type type)
    {
        // Fill calls itself for the items of lists and the fields of classes, so a type that
        // contains itself would never come to an end.
        if (type == typeof(string))
            return "50 % of $it";
        if (type == typeof(bool))
            return true;
        if (type.IsEnum)
            return Enum.GetValues(type).Cast<object>().Last();
        if (type.IsPrimitive)
            return Convert.ChangeType(7, type);
        if (type.IsAssignableTo(typeof(IList)))
        {
            var items = type.IsArray ? type.GetElementType()! : type.GetGenericArguments()[0];
            object?[] two = [items == typeof(string) ? "" : Activator.CreateInstance(items), Fill(items)]; // a bare one is easily lost
            var list = (IList)Activator.CreateInstance(typeof(List<>).MakeGenericType(items))!;
            foreach (var item in two)
                list.Add(item);
            return type.IsArray ? list.GetType().GetMethod("ToArray")!.Invoke(list, null) : list;
        }

        const BindingFlags members = BindingFlags.Public | BindingFlags.Instance;
        // Fields alone are filled and stored, so a public property with a public setter would lose
        // its value unnoticed; KEY is left out because the test sets it itself.
        var forgotten = type.GetProperties(members).Where(property => property is { Name: not "KEY", SetMethod.IsPublic: true });
        Assert.True(!forgotten.Any(), $"{type.Name}.{forgotten.FirstOrDefault()?.Name} is a property, and only fields are stored");
        var thing = Activator.CreateInstance(type)!;
        foreach (var field in type.GetFields(members).Where(field => !field.IsInitOnly))
            field.SetValue(thing, Fill(field.FieldType));
        return thing;
    }
}
