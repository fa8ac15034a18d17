/*
 * Copies an object tree in two passes. CopyTree first builds the objects and bare components and
 * notes each pair of original and copy in one dictionary; then CopyValues fills the components'
 * properties, and Copy looks references up in that dictionary. The copied root enters the scene
 * last, when its values are set.
 */
using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;

namespace Velmoor.Engine.Scenes;

/// <summary>
/// Copies live objects. Only designer values go over: public settable properties and wires. Lists and C# records are
/// copied in depth, references inside the tree point to the copies, everything else is shared.
/// </summary>
public static class Cloning
{
    [SharedByAllGames] private static readonly ConcurrentDictionary<Type, PropertyInfo[]> ValuesOfType = new();

    public static SceneObject Clone(this SceneObject original, SceneObject? parent = null)
    {
        // Compares by reference, because records compare by content: two equal but separate
        // records must get a copy each.
        var copies = new Dictionary<object, object>(ReferenceEqualityComparer.Instance);
        var copy = CopyTree(original, copies);
        copy.Name = original.Name + "(Clone)";
        // Starts only when the whole tree is built, so that a reference to a component further
        // down already finds its copy. The loop runs over a snapshot because CopyValues adds the
        // lists and records it meets to the same dictionary.
        foreach (var (from, to) in copies.ToArray())
        {
            if (from is Component)
                CopyValues(from, to, copies);
        }

        copy.EnterScene(parent);
        return copy;
    }

    /// <summary>The public settable properties of a component type or record, its designer values.</summary>
    public static IReadOnlyList<PropertyInfo> ValuesOf(Type type) => ValuesOfType.GetOrAdd(type, static type => type
        .GetProperties(BindingFlags.Instance | BindingFlags.Public)
        .Where(property => property.GetIndexParameters().Length == 0
            && (property.SetMethod is { IsPublic: true } || typeof(IWired).IsAssignableFrom(property.PropertyType)))
        .ToArray());

    private static SceneObject CopyTree(SceneObject original, Dictionary<object, object> copies)
    {
        var copy = SceneObject.Outside(original.Name);
        copies[original] = copy;
        copies[original.Transform] = copy.Transform;
        copy.Layer = original.Layer;
        copy.Tag = original.Tag;
        copy.Template = original.Template;
        copy.Active = original.Active;
        copy.Transform.LocalPosition = original.Transform.LocalPosition;
        copy.Transform.LocalRotation = original.Transform.LocalRotation;
        copy.Transform.LocalScale = original.Transform.LocalScale;
        foreach (var component in original.Components)
            copies[component] = copy.Add((Component)Activator.CreateInstance(component.GetType(), nonPublic: true)!);
        foreach (var child in original.ChildList)
            CopyTree(child, copies).EnterScene(copy);
        return copy;
    }

    private static void CopyValues(object from, object to, Dictionary<object, object> copies)
    {
        foreach (var property in ValuesOf(from.GetType()))
        {
            var value = property.GetValue(from);
            // Wires are copied into the object that the new component already holds, so such a
            // property needs no setter. Targets outside the tree stay as they are.
            if (property.GetValue(to) is IWired wired && value is not null)
                wired.CopyWires(value, target => copies.TryGetValue(target, out var copy) ? (Component)copy : target);
            else if (property.SetMethod is not null)
                property.SetValue(to, Copy(value, copies));
        }
    }

    private static object? Copy(object? value, Dictionary<object, object> copies)
    {
        if (value is null or string || value.GetType().IsValueType)
            return value;
        // What two properties share is thus copied once and stays shared between the copies.
        if (copies.TryGetValue(value, out var known))
            return known;

        var type = value.GetType();
        switch (value)
        {
            case Array { Rank: 1 } array:
                var copiedArray = Array.CreateInstance(type.GetElementType()!, array.Length);
                // Noted before it is filled, here and in the cases below, so that something that
                // contains itself finds its copy instead of recursing forever.
                copies[value] = copiedArray;
                for (var i = 0; i < array.Length; i++)
                    copiedArray.SetValue(Copy(array.GetValue(i), copies), i);
                return copiedArray;
            // Only List itself matches; a class derived from it is shared unless another case
            // takes it.
            case IList list when type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>):
                var copiedList = (IList)Activator.CreateInstance(type)!;
                copies[value] = copiedList;
                foreach (var item in list)
                    copiedList.Add(Copy(item, copies));
                return copiedList;
            case IDictionary map when type.IsGenericType && type.GetGenericTypeDefinition() == typeof(Dictionary<,>):
                var copiedMap = (IDictionary)Activator.CreateInstance(type)!;
                copies[value] = copiedMap;
                foreach (DictionaryEntry entry in map)
                    copiedMap.Add(Copy(entry.Key, copies)!, Copy(entry.Value, copies));
                return copiedMap;
            default:
                // C# gives record classes a method of this name, which is how they are told from
                // other classes. Those are shared, not copied.
                if (type.GetMethod("<Clone>$") is not { } cloneRecord)
                    return value;
                var copiedRecord = cloneRecord.Invoke(value, null)!;
                copies[value] = copiedRecord;
                // The record's own clone is shallow and still holds the lists of the old one; this
                // puts copies in their place. Reflection can write init-only properties too.
                CopyValues(value, copiedRecord, copies);
                return copiedRecord;
        }
    }
}
