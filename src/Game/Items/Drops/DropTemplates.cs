using Velmoor.Engine.Collisions;
using Velmoor.Engine.Drawing.Materials;
using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Sound.Music;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Items.Drops.Kinds;

namespace Velmoor.Game.Items.Drops;

/// <summary>All that can lie on the ground. Coins come to the hero by themselves; the rest waits for the hero or a pet.</summary>
internal static class DropTemplates
{
    private const float Reach = 0.5f;

    private static readonly DropThrow Toss =
        new() { JumpPower = 2.2f, Duration = 0.55f, MinLateralDistanceFromPlayer = 2f, ScatterRadius = new(0.8f, 1.8f) };
    private static readonly DropThrow Spill =
        Toss with { JumpPower = 1.7f, Duration = 0.45f, MinLateralDistanceFromPlayer = 1.2f, PositionJitter = 1.1f };

    [Template("DropItem_Gold_1")]
    private static void SmallCoin(SceneObject root) => Coin(root, size: 1.3f);

    [Template("DropItem_Gold_10")]
    private static void LargeCoin(SceneObject root) => Coin(root, size: 1.9f);

    /// <summary>Gold that lies about in an area. It waits to be found, however long the way to it takes.</summary>
    [Template("DropItem_Treasure")]
    private static void Treasure(SceneObject root) => root.Add(new DropItemCurrency_Gold
    {
        DropManagerItemType = ItemType.Gold,
        DropLifetimeOverrideSeconds = float.MaxValue,
        ProtectedFromDropCleanup = true,
        Throw = Spill,
        Look = Solid(root, "DroppedCoin", "finds/Coin", size: 2.1f),
    });

    [Template("DropItem_Potion")]
    private static void Potion(SceneObject root) =>
        root.Add(new DropItem_Potion { DropManagerItemType = ItemType.Potion, Throw = Toss, Look = Solid(root, "DroppedPotion", "finds/Potion") });

    [Template("DropItem_RawItem")]
    private static void Material(SceneObject root) =>
        root.Add(new DropItem_RawItem { DropManagerItemType = ItemType.RawItem, Throw = Toss, Look = Icon(root, "Whatsit", "finds/Material") });

    [Template("DropItem_UpgradeMaterial")]
    private static void Scroll(SceneObject root) => root.Add(new DropItemCurrency_UpgradeMaterial
    {
        DropManagerItemType = ItemType.UpgradeMaterials,
        CurrencyType = CurrencyType.WeaponScroll,
        Throw = Toss,
        Look = Icon(root, "WeaponScroll", "finds/Scroll"),
    });

    [Template("DropItem_DungeonKey")]
    private static void DungeonKey(SceneObject root) => root.Add(new DropItemCurrency
    {
        DropManagerItemType = ItemType.DungeonKey,
        CurrencyType = CurrencyType.EndlessDungeonPremiumKey,
        Throw = Toss,
        Look = Icon(root, "EndlessDungeonPremiumKey", "finds/Key"),
    });

    [Template("DropItem_Unique")]
    private static void Piece(SceneObject root) =>
        root.Add(new DropItem_Unique { Throw = Toss, Look = Icon(root, "Equipment", "finds/Equipment") }).Look.TextColor = RarityPaint.Of(4);

    [Template("DropItem_Experience")]
    private static void Experience(SceneObject root) => root.Add(new DropItem_Experience
    {
        DropManagerItemType = ItemType.Experience,
        AutoMagnet = true,
        AutoMagnetDelay = 1f,
        Throw = Spill,
        Look = Icon(root, "Experience", "finds/Experience"),
    });

    [Template("DropItem_Mana")]
    private static void Mana(SceneObject root)
    {
        var drop = root.Add(new DropItem_Mana { Throw = Toss, Look = Icon(root, "MATK", "finds/Potion") });
        drop.OnPickUp.Wire(drop.FillMana);
    }

    [Template("DropItem_MaxPotion")]
    private static void MaxPotion(SceneObject root)
    {
        var drop = root.Add(new DropItem_MaxPotion { Throw = Toss, Look = Solid(root, "DroppedPotion", "finds/Potion", size: 1.8f) });
        drop.OnPickUp.Wire(drop.HealFully);
    }

    [Template("DropItem_Magnet")]
    private static void Magnet(SceneObject root)
    {
        var drop = root.Add(new DropItem_Magnet { Throw = Toss, Look = Icon(root, "PickUpRadius", "finds/Gem") });
        drop.OnPickUp.Wire(drop.AttractLoot);
    }

    private static void Coin(SceneObject root, float size) => root.Add(new DropItemCurrency_Gold
    {
        DropManagerItemType = ItemType.Gold,
        AutoMagnet = true,
        AutoMagnetDelay = 0.45f,
        Throw = Spill,
        Look = Solid(root, "DroppedCoin", "finds/Coin", size, spin: 6f),
    });

    /// <summary>A drop with a turning model and no label.</summary>
    private static DropLook Solid(SceneObject root, string recipe, string sound, float size = 1.25f, float spin = 2f)
    {
        var body = root.AddChild("Body", new Model { Recipe = recipe }).Object;
        body.Transform.LocalScale = new Vector3(size);
        return Touchable(root).Add(new DropLook { Body = body.Add(new EZRotator { Step = Vector3.UnitY * spin }), HasLabel = false, Sound = sound });
    }

    /// <summary>An icon with its name, over a glimmer on the ground.</summary>
    private static DropLook Icon(SceneObject root, Sprite icon, string sound)
    {
        Template.Named("DropGlimmerFX").Instantiate(root);
        return Touchable(root).Add(new DropLook { IconSprite = icon, Sound = sound });
    }

    private static SceneObject Touchable(SceneObject root)
    {
        root.Layer = Layers.Named("IgnoreQueries");
        root.Add(new SphereCollider { Radius = Reach, IsTrigger = true });
        return root;
    }
}
