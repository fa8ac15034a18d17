/*
 * Gathers the licence texts of the packages whose files are shipped, and writes them into one
 * file. Execute finds the package of each file by walking up to its description, lets Read collect
 * the texts, and prints each different text once below the names of the packages that share it. A
 * missing text is logged as an error, and then nothing is written.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Text.RegularExpressions;
using System.Xml.Linq;
using Microsoft.Build.Framework;

#nullable enable

namespace Velmoor.Publishing;

/// <summary>
/// A step of the build. It writes down whose libraries and fonts the game brings along, and under which licences: in the
/// packages' own words, or in those of this folder where a package brings none.
/// </summary>
public sealed class WriteNotices : Microsoft.Build.Utilities.Task
{
    private static readonly Regex LicenceFile = new("licen[cs]e|copying|^ofl", RegexOptions.IgnoreCase | RegexOptions.CultureInvariant);
    private static readonly Regex NoticeFile = new("notice", RegexOptions.IgnoreCase | RegexOptions.CultureInvariant);

    /// <summary>All that lies beside the program.</summary>
    [Required]
    public string[] Files { get; set; } = [];

    /// <summary>The folder of this file.</summary>
    [Required]
    public string Texts { get; set; } = "";

    [Required]
    public string Target { get; set; } = "";

    public override bool Execute()
    {
        var packages = Files.GroupBy(FindPackage).Where(files => files.Key is not null).OrderBy(files => Path.GetFileNameWithoutExtension(files.Key), StringComparer.Ordinal);
        // Read is lazy and logs its errors only while it is enumerated. ToList runs it to the end,
        // so that the check below sees them and one build names all the missing texts.
        var notices = packages.SelectMany(files => Read(files.Key!, files)).ToList().GroupBy(notice => notice.Text, notice => notice.Package);
        if (Log.HasLoggedErrors)
            return false;

        var line = new string('=', 80);
        File.WriteAllText(Target, "Velmoor is built with the work of many others. These are their licences.\n"
            + string.Concat(notices.Select(notice => $"\n{line}\n{string.Join("\n", notice)}\n{line}\n\n{notice.Key}\n")));
        return true;
    }

    /// <returns>Its description, which lies at its root. What lies in our own checkout has none.</returns>
    private static string? FindPackage(string file)
    {
        for (var folder = Path.GetDirectoryName(file); folder is not null; folder = Path.GetDirectoryName(folder))
        {
            // Looked for before a description, so a folder that has both counts as our own.
            if (File.Exists(Path.Combine(folder, "Directory.Build.props")))
                return null;
            if (Directory.Exists(folder) && Directory.EnumerateFiles(folder, "*.nuspec").FirstOrDefault() is { } description)
                return description;
        }

        return null;
    }

    private IEnumerable<(string Package, string Text)> Read(string description, IEnumerable<string> files)
    {
        var about = XDocument.Load(description).Root!.Elements().Single().Elements().ToLookup(value => value.Name.LocalName, value => value.Value);
        var (id, licence) = (about["id"].Single(), about["license"].FirstOrDefault() ?? "no licence that it names");
        var package = $"{id} {about["version"].Single()} by {about["authors"].Single()}. {about["copyright"].FirstOrDefault()}".TrimEnd();

        var own = Directory.GetFiles(Path.GetDirectoryName(description)!);
        var licences = own.Where(file => LicenceFile.IsMatch(Path.GetFileName(file))).ToList();
        // Each name in the expression needs its own text: "MIT OR Apache-2.0" asks for MIT.txt and
        // Apache-2.0.txt.
        if (licences.Count == 0)
            licences = Regex.Split(licence, " AND | OR ").Select(name => Path.Combine(Texts, $"{name}.txt")).ToList();
        var notices = own.Where(file => NoticeFile.IsMatch(Path.GetFileName(file))).ToList();
        // Only the shipped files count here, not all that the package holds. Backslashes are
        // turned first, so that paths from Windows match, too.
        if (notices.Count == 0 && files.Any(file => file.Replace('\\', '/').Contains("/native/")))
            notices.Add(Path.Combine(Texts, $"{id}.txt"));

        foreach (var text in licences.Concat(notices))
        {
            // Without the carriage returns and outer blanks, texts that differ only in these fall
            // into one group in Execute.
            if (File.Exists(text))
                yield return (package, File.ReadAllText(text).Replace("\r", "").Trim());
            else if (licences.Contains(text))
                Log.LogError($"The package {id} is under {licence}, and brings no text of it. Put the text into {text}");
            else
                Log.LogError($"The package {id} brings a native library, but doesn't say what is in it. Write that into {text}");
        }
    }
}
