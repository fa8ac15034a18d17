/*
 * Turns one recipe and the things it wears into a ModelPlan, using a fresh RecipeCook each time.
 * Begin goes through the recipe's lineage, base first, and gathers bones, parts, colours and sizes
 * in the fields; PutOn then adds the worn things. Only after that does BuildBones make the joints,
 * which BuildParts needs because it finds them by name. Mistakes in a recipe are thrown as
 * FormatException, to which RecipeBook adds the recipe's name.
 */
using Velmoor.Engine.Animation;

namespace Velmoor.Engine.Drawing.Models;

/// <summary>Works one recipe out: joints, then its own parts, then those of all it wears.</summary>
internal sealed class RecipeCook
{
    private const string Right = "Right";
    private const string Left = "Left";
    private const string Rarity = "rarity";
    private const float ApartWithoutBody = 0.16f; // two shoes on a shelf stand side by side

    private readonly Func<string, Recipe> _find;
    private readonly Dictionary<string, string> _colours = [];
    private readonly Dictionary<string, RecipeBone> _written = [];
    private readonly List<Bone> _bones = [];
    /// <summary>
    /// Each part keeps the dictionary, not a finished colour, so a later recipe of the same lineage
    /// can still repaint it.
    /// </summary>
    private readonly List<(RecipePart Part, Dictionary<string, string> Colours)> _parts = [];
    private readonly List<string> _worn = [];
    private float? _height;
    private float _stands = 1f;
    private string? _moves;
    private PropTraits _prop = new();

    private RecipeCook(Func<string, Recipe> find) => _find = find;

    /// <param name="find">Gives a recipe by its name, or throws with a text for its author.</param>
    public static ModelPlan Cook(string name, IEnumerable<string> worn, Func<string, Recipe> find)
    {
        var cook = new RecipeCook(find);
        cook.Begin(name);
        // What the recipe wears by itself goes on first, so the caller's things can hide parts of
        // it. Wears of a worn thing are not followed.
        foreach (var thing in cook._worn.Concat(worn).ToArray())
            cook.PutOn(thing);
        cook.BuildBones();
        // Stands 2 and Height 3 give a scale of 1.5; without a Height it is 1. ToArray runs the
        // lazy part building here, so its exceptions leave through Cook.
        return new ModelPlan(new Skeleton(cook._bones), cook.BuildParts().ToArray(), (cook._height ?? cook._stands) / cook._stands)
        {
            Moves = cook._moves,
            Prop = cook._prop,
        };
    }

    private void Begin(string thing)
    {
        var (name, rarity) = Read(thing);
        _colours[Rarity] = RarityPaint.Of(rarity).ToString();
        foreach (var recipe in Lineage(name))
            Begin(recipe, rarity);
    }

    /// <summary>A recipe and all that it begins with, the first of them first.</summary>
    private Stack<Recipe> Lineage(string name)
    {
        // The stack gives back last what was pushed first: if A begins with B and B with C, the
        // order is C, B, A, and A has the last word.
        var recipes = new Stack<Recipe>();
        var names = new HashSet<string>();
        for (var next = name; next is not null; next = recipes.Peek().From)
        {
            if (!names.Add(next))
                throw new FormatException($"\"{next}\" begins with itself");
            recipes.Push(_find(next));
        }

        return recipes;
    }

    private void Begin(Recipe recipe, int rarity)
    {
        _stands = recipe.Stands ?? _stands;
        _moves = recipe.Moves ?? _moves;
        // A new Stands without a Height drops the inherited height, which belonged to the old
        // proportions. The scale is then 1 again.
        _height = recipe.Height ?? (recipe.Stands is null ? _height : null);
        _prop = recipe.Prop ?? _prop;
        foreach (var (role, colour) in recipe.Colours)
            _colours[role] = colour;
        // A replaced bone keeps its place in the order, so bones that hang on it still come after
        // it.
        foreach (var (bone, change) in recipe.Bones)
            _written[bone] = _written.TryGetValue(bone, out var before) ? Changed(before, change) : change;
        // Before Add, so that a recipe leaves out inherited parts and not its own of the same
        // name.
        Leave(recipe.Without);
        Add(recipe, rarity, _colours);
        // Here Without has to match the whole entry, rarity included: "Hat" doesn't remove
        // "Hat:2".
        _worn.RemoveAll(thing => recipe.Without.Contains(thing));
        _worn.AddRange(recipe.Wears);
    }

    /// <summary>A hat brings its own colours, may borrow the wearer's, and hides the hair under it.</summary>
    private void PutOn(string thing)
    {
        var (name, rarity) = Read(thing);
        // A copy, so that the colours of one worn thing reach neither the body nor the next thing.
        // It is taken after Begin, when the wearer's colours are final.
        var colours = new Dictionary<string, string>(_colours) { [Rarity] = RarityPaint.Of(rarity).ToString() };
        foreach (var recipe in Lineage(name))
        {
            foreach (var (role, colour) in recipe.Colours)
                colours[role] = colour;
            Leave(recipe.Without);
            Add(recipe, rarity, colours);
        }
    }

    private void Add(Recipe recipe, int rarity, Dictionary<string, string> colours) =>
        _parts.AddRange(recipe.Parts.Where(part => part.Rarity <= rarity).Select(part => (part, colours)));

    /// <summary>"BreadKnife:4" is a legendary one.</summary>
    private static (string Name, int Rarity) Read(string thing) =>
        thing is [.. var name, ':', >= '0' and <= '9' and var rarity] ? (name, rarity - '0') : (thing, 0);

    private void Leave(string[] names) => _parts.RemoveAll(entry => entry.Part.Name is { } name && names.Contains(name));

    /// <summary>
    /// Twice stays as the first recipe wrote it; a change can't make a pair of a single bone.
    /// </summary>
    private static RecipeBone Changed(RecipeBone before, RecipeBone change) => before with
    {
        On = change.On ?? before.On,
        At = change.At ?? before.At,
        Turn = change.Turn ?? before.Turn,
        Scale = change.Scale ?? before.Scale,
    };

    private void BuildBones()
    {
        // Has to be index 0: bones without On hang on it, and parts of a thing without bones are
        // placed on it.
        _bones.Add(new Bone("root", -1, Vector3.Zero, Quaternion.Identity));
        foreach (var (name, written) in _written)
        {
            var on = written.On ?? "root";
            // A parent that isn't found by its plain name may be a pair. With "arm" written Twice,
            // a "hand" on "arm" becomes handRight on armRight and handLeft on armLeft. If there is
            // no such pair either, AddBone throws.
            if (written.Twice || Find(on) < 0)
            {
                AddBone(name + Right, Find(on) >= 0 ? on : on + Right, written, mirrored: false);
                AddBone(name + Left, Find(on) >= 0 ? on : on + Left, written, mirrored: true);
            }
            else
            {
                AddBone(name, on, written, mirrored: false);
            }
        }
    }

    private void AddBone(string name, string on, RecipeBone written, bool mirrored)
    {
        // Only bones already added are found, so a parent's index is always lower than its
        // child's.
        var parent = Find(on);
        if (parent < 0)
            throw new FormatException($"bone \"{name}\" sits on \"{written.On}\", which is no bone before it");

        var at = written.At ?? Vector3.Zero;
        var turn = Angle.Rotation(written.Turn ?? Vector3.Zero);
        _bones.Add(mirrored
            ? new Bone(name, parent, Mirrored(at), Mirrored(turn), written.Scale ?? 1f)
            : new Bone(name, parent, at, turn, written.Scale ?? 1f));
    }

    private int Find(string name) => _bones.FindIndex(bone => bone.Name == name);

    private IEnumerable<ModelPart> BuildParts() =>
        _parts.SelectMany(entry => BuildOnBones(entry.Part, Paint(entry.Part.Colour, entry.Colours)));

    private IEnumerable<ModelPart> BuildOnBones(RecipePart part, Color paint)
    {
        // The plain name goes first, then a pair of that name, and only a recipe without bones may
        // name one that doesn't exist. Such a thing is placed on the root.
        var bone = Find(part.On);
        if (bone >= 0)
        {
            var one = BuildRow(part, bone, paint, mirrored: false, Vector3.Zero);
            return part.Twice ? one.Concat(BuildRow(part, bone, paint, mirrored: true, Vector3.Zero)) : one;
        }

        if (Find(part.On + Right) is var right and >= 0)
        {
            return BuildRow(part, right, paint, mirrored: false, Vector3.Zero)
                .Concat(BuildRow(part, Find(part.On + Left), paint, mirrored: true, Vector3.Zero));
        }

        if (_written.Count > 0)
            throw new FormatException($"a part sits on \"{part.On}\", which is no bone of this body");

        // A thing by itself, on a shelf or on the ground. Only weapons and single things say which side they are for.
        var isPair = part.On is "foot" or "hand" or "shin" or "fore";
        // A shoe part at x 0.02 ends up at 0.18 and, mirrored, at -0.18. A part on "handRight" is
        // none of these names and stays in the middle.
        var apart = isPair ? new Vector3(ApartWithoutBody, 0f, 0f) : Vector3.Zero;
        var first = BuildRow(part, 0, paint, mirrored: false, apart);
        return isPair || part.Twice ? first.Concat(BuildRow(part, 0, paint, mirrored: true, -apart)) : first;
    }

    private static IEnumerable<ModelPart> BuildRow(RecipePart part, int bone, Color paint, bool mirrored, Vector3 shift)
    {
        // Size first, then turn, then place. Mirroring changes only turn and place, so the size
        // stays positive and the shape isn't turned inside out.
        var place = Matrix4x4.CreateScale(part.Size) * Placed(part.At, part.Turn);
        var step = Placed(part.Step, part.StepTurn);
        var length = MathF.Max(part.Size.X, MathF.Max(part.Size.Y, part.Size.Z));
        var (glow, sway, gloss) = (Color.ToByte(part.Glow), Color.ToByte(part.Sway), Color.ToByte(part.Gloss));
        // Each step is applied after the place so far, and so turns around the bone's origin: a
        // quarter turn with Times 4 closes a ring. The shift stays out of the running place, or
        // the step's turn would swing it round as well.
        for (var i = 0; i < part.Times; i++, place *= step)
            yield return new ModelPart(bone, part.Shape, place * Matrix4x4.CreateTranslation(shift), paint, glow, sway, gloss, length);

        Matrix4x4 Placed(Vector3 at, Vector3 angles)
        {
            var turn = Angle.Rotation(angles);
            return Matrix4x4.CreateFromQuaternion(mirrored ? Mirrored(turn) : turn) * Matrix4x4.CreateTranslation(mirrored ? Mirrored(at) : at);
        }
    }

    private static Color Paint(string written, Dictionary<string, string> colours, int depth = 0)
    {
        // A chain without a loop passes each role once at most, so going deeper than there are
        // roles proves a loop.
        if (depth > colours.Count)
            throw new FormatException($"the colour \"{written}\" follows itself");

        var role = written.TrimEnd('+', '-');
        // What is no role stands for itself, so "#D94A3D+" works too. If "hair" is "skin-", then
        // "hair+" is skin darkened once and then lightened once.
        var text = colours.GetValueOrDefault(role, role);
        if (text != role && !text.StartsWith('#'))
            return Toned(Paint(text, colours, depth + 1), written, role); // a role that follows another one
        if (!Color.TryParse(text, out var colour))
            throw new FormatException($"\"{written}\" is neither a colour nor one of {string.Join(", ", colours.Keys)}");
        return Toned(colour, written, role);
    }

    private static Color Toned(Color colour, string written, string role)
    {
        // Only signs are left behind the role, and each counts: "skin++" is lightened twice.
        foreach (var step in written.AsSpan(role.Length))
            colour = step == '+' ? Lightened(colour) : colour * Color.Hex(0xC8BCC0);
        return colour;
    }

    /// <summary>Brighter first, paler only a little: hair in the sun, not in dust.</summary>
    private static Color Lightened(Color colour)
    {
        var brightest = Math.Max(1, (int)Math.Max(colour.R, Math.Max(colour.G, colour.B)));
        // A brightest channel of 200 gets the factor 1.11 and becomes 222; one of 100 would get
        // 1.62 and is held at 1.4. The result never passes 255, so the casts to byte don't
        // overflow.
        var more = MathF.Min(1f + 0.4f * (255f / brightest - 1f), 1.4f);
        var bright = new Color((byte)(colour.R * more), (byte)(colour.G * more), (byte)(colour.B * more));
        return Color.Lerp(bright, Color.White, 0.08f);
    }

    private static Vector3 Mirrored(Vector3 at) => at with { X = -at.X };
    /// <summary>
    /// Mirrors a rotation across the plane x = 0: turns around x stay, those around y and z go the
    /// other way.
    /// </summary>
    private static Quaternion Mirrored(Quaternion turn) => new(turn.X, -turn.Y, -turn.Z, turn.W);
}
