using System.Reflection;

namespace Velmoor.Game.DevTools.Buttons;

/// <summary>Finds the methods of a type that carry a marker.</summary>
public static class AttributeReader
{
    /// <summary>The public ones, inherited too, with this marker or one derived from it.</summary>
    public static IEnumerable<MethodInfo> ReadMethods<T>(Type type) where T : Attribute => type
        .GetMethods(BindingFlags.Public | BindingFlags.Instance | BindingFlags.Static | BindingFlags.FlattenHierarchy)
        .Where(method => Attribute.IsDefined(method, typeof(T), inherit: true));

    /// <summary>The marker of exactly this type, or null.</summary>
    public static T? GetMethodAttribute<T>(MethodInfo method) where T : Attribute =>
        method.GetCustomAttributes<T>(inherit: true).FirstOrDefault(marker => marker.GetType() == typeof(T));
}
