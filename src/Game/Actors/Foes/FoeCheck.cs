using Velmoor.Engine.Assets;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Sound;
using Velmoor.Game.Actors.Behaviours;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Attacks.Rows;
using Velmoor.Game.Data;

namespace Velmoor.Game.Actors.Foes;

/// <summary>Finds mistakes in the scripts and the actions of foes, which would else show only when one is spawned or strikes.</summary>
internal static class FoeCheck
{
    [ContentCheck]
    private static IEnumerable<string> FindMistakes()
    {
        var rows = ShippedTables.RowsOf<CharacterData>("CharacterData");
        var foes = rows.Where(row => row.AttackTargets.Length > 0 && IsFoe(row.Key)).ToList();
        return
        [
            .. from foe in foes
               where foe.GetRawItemDropList().Count == 0
               select $"tables/CharacterData.json, row \"{foe.Key}\", RawItemDrop: found none, expected a key of RawItemData that the foe leaves behind",
            .. ContentCheck.TryEach(foes.Select(foe => foe.Key), Check),
        ];
    }

    private static bool IsFoe(string key) => Template.Find("Foe_" + key) is not null;

    private static void Check(string key)
    {
        var behaviour = Template.Named("Foe_" + key).Sample.Get<EnemyTreeBehavior>();
        behaviour.ValidateConfiguration();
        if (EnemyAIScriptValidation.ReadCombatRules(behaviour.Script!) is null)
            throw new InvalidDataException($"{key}.txt line 1: enemy TXT must declare CombatRules first in Root.");

        var design = FoeDesign.Of(key);
        Expect(Audio.Has(design.HurtSound), "hurtSound", design.HurtSound, "a sound");
        foreach (var dress in design.Wears.Values)
            RecipeBook.Plan(key, [dress]);
        foreach (var (name, action) in design.Actions)
        {
            var hasRow = ShippedTables.RowsOf<AttackData>("AttackData").Any(row => row.Key == $"{key}_{name}");
            Expect(!action.Hurts || hasRow, name, $"{key}_{name}", "a key of AttackData");
            Expect(action.Sound is null || Audio.Has(action.Sound), name, action.Sound, "a sound");
            Expect(action.Kind != FoeActionKind.Call || IsFoe(action.Calls), name, action.Calls, "the key of a foe");
            foreach (var recipe in new[] { action.Prop, action.Becomes }.Where(recipe => recipe.Length > 0))
                RecipeBook.Plan(recipe, []);
        }

        void Expect(bool holds, string field, string? found, string expected)
        {
            if (!holds)
                throw new InvalidDataException($"foes/{key}.json, {field}: found \"{found}\", expected {expected}");
        }
    }
}
