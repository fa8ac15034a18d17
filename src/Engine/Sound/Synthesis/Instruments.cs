namespace Velmoor.Engine.Sound.Synthesis;

/// <summary>Who can play in pieces and in short tunes. All are written for A4 and moved to the note that is played.</summary>
internal sealed class Instruments(IReadOnlyDictionary<string, Layer[]> all)
{
    public Layer[] Get(string name) =>
        all.TryGetValue(name, out var layers) ? layers : throw new FormatException($"found instrument \"{name}\", expected one of instruments.json");
}
