using Velmoor.Engine.Drawing.Cameras;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Tweens;
using Velmoor.Game.Actors;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Missions.Tutorial.Dialogue;

/// <summary>Finds who says a line. A person within sight of the hero speaks; one who is elsewhere writes.</summary>
internal static class Speaker
{
    /// <summary>So near, both are seen well in the same picture.</summary>
    public const float TalkingDistance = 12f;

    private const float Sight = 16f;
    private const float SecondsToTurn = 0.25f;
    private const float MostDegreesAside = 65f;
    private const string Person = "_Name", Letter = "_Letter", Foe = "CharacterNames/";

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

    /// <summary>
    /// Whoever lives here or was beaten, and has a line, turns to the hero, and he to the first of them. Who is about to strike stays as
    /// he is, for his blow was announced there.
    /// </summary>
    public static void TurnToEachOther(IEnumerable<TutorialDialogueLine> talk)
    {
        var bodies = talk.Select(static line => FindBody(line.SpeakerNameTerm)).OfType<Model>().Distinct().ToList();
        if (bodies.Count == 0)
            return;

        var hero = PartyManager.Instance!.LeaderHeroPlayer!.Transform;
        Turn(hero, bodies[0].Transform.Position);
        foreach (var body in bodies)
        {
            if (body.FindInParents<Bystander>() is { } person)
                Turn(person.Transform, hero.Position);
            else if (body.FindInParents<Enemy>() is { IsDead: true } foe)
                Turn(foe.Transform, hero.Position);
        }
    }

    /// <summary>Foes speak to whoever has come to fight them, from however far. One whose last words were cut off may be gone.</summary>
    public static bool IsElsewhere(string term, float within = Sight) => IsFoe(term)
        ? !Scene.InPlay<Enemy>().Any(foe => term.EndsWith("/" + foe.SourceKey, StringComparison.Ordinal))
        : term.EndsWith(Person, StringComparison.Ordinal) && FindBody(term, within) is null;

    /// <summary>Whether a line comes by post.</summary>
    public static bool Writes(string term) => term.EndsWith(Letter, StringComparison.Ordinal) || IsElsewhere(term);

    /// <summary>The term for a person who writes. Others keep their own.</summary>
    public static string LetterOf(string term) => term.Replace(Person, Letter);

    /// <summary>What stands over the line: "Hetty Larch", or "Hetty writes".</summary>
    public static string NameOf(string term)
    {
        if (term == TutorialPanel.HeroSpeakerTerm && PlayerSaveData.FindShownName() is { } name)
            return PartySaveData.GetExistingPartySaveData() is { } party ? PartyManager.GetHeroName(party.LeaderHeroID) : name;
        if (!IsElsewhere(term))
            return TutorialPanel.TextOf(term);
        return IsFoe(term) ? Translate.T("Dialogue/Foe_Letter", TutorialPanel.TextOf(term)) : TutorialPanel.TextOf(LetterOf(term));
    }

    private static bool IsFoe(string term) => term.StartsWith(Foe, StringComparison.Ordinal);

    /// <summary>Never so far that the player would see only a back.</summary>
    private static void Turn(Transform who, Vector3 toward)
    {
        var player = -(Camera.Main?.Transform.Forward ?? Vector3.UnitZ).Flat();
        var aside = Math.Clamp(Angle.SignedBetween(player, toward - who.Position), -MostDegreesAside, MostDegreesAside);
        var (from, to) = (who.Rotation, Angle.AroundUp(aside) * Angle.Look(player));
        new Tween(SecondsToTurn, part => who.Rotation = Quaternion.Slerp(from, to, part)).On(who.Object).Unscaled(); // the game stands still
    }
}
