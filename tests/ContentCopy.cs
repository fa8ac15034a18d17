using Velmoor.Engine.Assets;

namespace Velmoor.Tests;

/// <summary>All that designers and operators own, for a test to change.</summary>
internal static class ContentCopy
{
    public static void Make(DirectoryInfo folder)
    {
        foreach (var file in Directory.EnumerateFiles(Content.Root, "*", SearchOption.AllDirectories))
        {
            var target = Path.Combine(folder.FullName, Path.GetRelativePath(Content.Root, file));
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            File.Copy(file, target);
        }
    }
}
