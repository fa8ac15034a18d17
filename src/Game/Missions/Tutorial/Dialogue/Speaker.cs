using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.Heroes;
using Velmoor.Game.Startup.Records;

namespace Velmoor.Game.Missions.Tutorial.Dialogue;

/// <summary>Finds who says a line. A person within sight of the hero speaks; one who is elsewhere writes.</summary>
internal static class Speaker
{
    /// <summary>So near, both stand in the free part of the picture.</summary>
    public const float TalkingDistance = 9f;

    private const float Sight = 16f;
    private const string Person = "_Name", Letter = "_Letter";

    /// <summary>The body of the one whom a term names, such as "CharacterNames/Registrar" or "Dialogue/Hetty_Name".</summary>
    public static Model? FindBody(string term, float within = Sight)
    {
        if (PartyManager.Instance?.LeaderHeroPlayer is not { } hero)
            return null;

        var name = term.AsSpan(term.IndexOf('/') + 1);
        if (name.EndsWith(Person))
            name = name[..^Person.Length];
        var (nearest, least) = ((Model?)null, within);
        var bodies = Scene.InPlay<Model>();
        for (var i = 0; i < bodies.Count; i++)
        {
            if (!bodies[i].Recipe.AsSpan().TrimEnd("123").SequenceEqual(name)) // a boss's phases have bodies of their own
                continue;
            var distance = Vector3.Distance(bodies[i].Transform.Position, hero.Transform.Position);
            if (distance < least)
                (nearest, least) = (bodies[i], distance);
        }

        return nearest;
    }

    public static bool IsElsewhere(string term, float within = Sight) =>
        term.EndsWith(Person, StringComparison.Ordinal) && FindBody(term, within) is null;

    /// <summary>The term for a person who writes. Others keep their own.</summary>
    public static string LetterOf(string term) => term.Replace(Person, Letter);

    /// <summary>What stands over the line: "Hetty Larch", or "Hetty writes".</summary>
    public static string NameOf(string term)
    {
        if (term == TutorialPanel.HeroSpeakerTerm && PlayerSaveData.FindShownName() is { } name)
            return name;
        return TutorialPanel.TextOf(IsElsewhere(term) ? LetterOf(term) : term);
    }
}
